/** The small values that the page keeps between starts. Each reads and writes local storage at once. */
// biome-ignore lint/complexity/noStaticOnlyClass: pages know it as one named place.
export class LStorage {
  // Stored values outlive a release, so these texts never change.
  static readonly AuthTokenKey = "lumora-token";
  static readonly languageKey = "lumora-language";
  static readonly debugKey = "lumora-debug";
  static readonly processingProjectKey = "lumora-processing-projects";
  static readonly guideKeyPrefix = "lumora-guide";
  static readonly switchEnvGuideKey = "lumora-switch-site-guide";

  static getBearer(): string | null {
    return localStorage.getItem(LStorage.AuthTokenKey);
  }
  static setBearer(token: string): void {
    localStorage.setItem(LStorage.AuthTokenKey, token);
  }
  static removeBearer(): void {
    localStorage.removeItem(LStorage.AuthTokenKey);
  }

  static getLang(): string | null {
    return localStorage.getItem(LStorage.languageKey);
  }
  static setLang(code: string): void {
    localStorage.setItem(LStorage.languageKey, code);
  }

  /** Any text but the empty one means on. */
  static checkDebugMode(): string | null {
    return localStorage.getItem(LStorage.debugKey);
  }

  /** Adds to the list that is there. */
  static setProcessingProject(entries: readonly unknown[]): void {
    const all = [...(LStorage.getProcessingProject() ?? []), ...entries];
    localStorage.setItem(LStorage.processingProjectKey, JSON.stringify(all));
  }
  static getProcessingProject(): unknown[] | null {
    try {
      const stored: unknown = JSON.parse(
        localStorage.getItem(LStorage.processingProjectKey) ?? "null",
      );
      return Array.isArray(stored) ? stored : null;
    } catch {
      return null; // Not written by this class, so there is no list.
    }
  }
  static clearProcessingProject(): void {
    localStorage.removeItem(LStorage.processingProjectKey);
  }

  static getGuideStatus(name = ""): boolean {
    return isSet(`${LStorage.guideKeyPrefix}_${name}`);
  }
  static setGuideStatus(name = "", value = true): void {
    localStorage.setItem(`${LStorage.guideKeyPrefix}_${name}`, String(value));
  }

  static getSwitchEnvGuideStatus(): boolean {
    return isSet(LStorage.switchEnvGuideKey);
  }
  static setSwitchEnvGuideStatus(value = true): void {
    localStorage.setItem(LStorage.switchEnvGuideKey, String(value));
  }
}

function isSet(key: string): boolean {
  return localStorage.getItem(key) === "true";
}
