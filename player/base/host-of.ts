/** With its port. Empty for an address that names none. */
export function hostOf(address: string): string {
  return URL.canParse(address) ? new URL(address).host : "";
}
