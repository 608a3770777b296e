import { getCookie } from "../shared/cookies.ts";
import { nextStoredCounter } from "../shared/counters.ts";
import {
  absFloor,
  getDefaultQpn,
  getDeviceModel,
  getNetworkCode,
  getNetworkType,
  getPlatformCode,
  getScreenResolution,
  isHostApp,
} from "../shared/environment.ts";
import { getDeviceId } from "../shared/identity.ts";
import { attempt, pageWindow } from "../shared/page-window.ts";
import { type Fields, isRecord } from "../shared/records.ts";
import { parseUserAgent } from "../shared/user-agent.ts";

export const LOGGER_VERSION = "3.10.45";

/** A member that packages carry as JSON text. */
class WrittenAsText {
  [field: string]: unknown;

  constructor(fields: Fields) {
    Object.assign(this, fields);
  }

  toJSON(): string {
    return JSON.stringify({ ...this });
  }
}

/** An absent value keeps its place, so that an update finds the field. */
const unset: unknown = undefined;
const DEFAULT_CONTAINER: unknown = "H5";

/** User, application, device and network: what all records of a package have in common. */
export class CommonPackage {
  readonly identity_package = {
    device_id: unset,
    global_id: unset,
    user_id: unset,
    union_id: unset,
    open_id: unset,
    iu_id: unset,
  };
  readonly app_package = {
    product: unset,
    language: unset,
    platform: unset,
    container: DEFAULT_CONTAINER,
    package_name: unset,
    product_name: unset,
    version_name: unset,
    channel: unset,
    version_code: unset,
  };
  experiment = unset;
  service_name = unset;
  safety_id = unset;
  sub_biz = unset;
  readonly device_package = {
    os_version: unset,
    model: unset,
    ua: unset,
  };
  need_encrypt: unknown = false;
  readonly network_package = { type: 0 };
  readonly h5_extra_attr = new WrittenAsText({
    sdk_name: "sondrel",
    sdk_version: LOGGER_VERSION,
    sdk_bundle: "log.browser",
  });
  readonly global_attr = new WrittenAsText({ entry_tag: [] });
  location_package?: Fields = {
    country: undefined,
    province: undefined,
    city: undefined,
    county: undefined,
    street: undefined,
    latitude: undefined,
    longitude: undefined,
  };

  constructor(fields: Fields = {}) {
    this.#merge(fields);
    const app = this.app_package;
    if (app.version_name) app.version_code = codeOfVersion(app.version_name);
    app.version_name ||= undefined;
    app.version_code ||= undefined;
  }

  /** Each field goes where the package has one of its name, at the top or one level below. */
  update(fields: unknown): void {
    if (isRecord(fields)) this.#merge(fields);
  }

  #merge(fields: Fields): void {
    for (const [name, value] of Object.entries(fields)) {
      if (Object.hasOwn(this, name)) {
        mergeField(this, name, value);
        continue;
      }
      for (const member of Object.values(this))
        if (isRecord(member) && Object.hasOwn(member, name)) mergeField(member, name, value);
    }
    const { network_type } = fields;
    const code = typeof network_type === "string" ? getNetworkCode(network_type) : 0;
    if (code) this.network_package.type = code;
  }

  getH5ExtraAttr(extra?: Fields): Fields {
    return { ...this.h5_extra_attr, ...extra };
  }

  updateGlobalAttr(attributes: Fields): void {
    assignWritable(this.global_attr, attributes);
  }

  toJSON(): object {
    this.identity_package.user_id ||= undefined;
    const { entry_tag, ...attributes } = this.global_attr;
    const hasTags = Array.isArray(entry_tag) && entry_tag.length > 0;
    const global_attr = new WrittenAsText({
      ...attributes,
      ...(hasTags && { entry_tag: [...entry_tag] }),
    });
    return { ...this, global_attr };
  }
}

/** Two records are joined, any other value is replaced, and one never takes the other's place. */
function mergeField(target: object, name: string, value: unknown): void {
  const current: unknown = Reflect.get(target, name);
  if (isRecord(current) && isRecord(value)) assignWritable(current, value);
  else if (!isRecord(current) && !isRecord(value)) assignWritable(target, { [name]: value });
}

/** Leaves out what can't be written as JSON: no package could be sent with it. */
function assignWritable(target: object, fields: Fields): void {
  for (const [name, value] of Object.entries(fields)) {
    try {
      JSON.stringify(value);
    } catch (error) {
      console.warn(`"${name}" can't be logged:`, error);
      continue;
    }
    Reflect.set(target, name, value);
  }
}

/** The number after the last point of a version name, else 0. */
function codeOfVersion(name: unknown): number {
  if (typeof name !== "string") return 0;
  const lastPart = name.slice(name.lastIndexOf(".") + 1);
  return Number.parseInt(lastPart, 10) || 0;
}

/** The common package of a page, which knows its surroundings. */
export class WebCommonPackage extends CommonPackage {
  additional_seq_id_package?: object;

  constructor({ h5_extra_attr, ...fields }: Fields = {}) {
    const defaults = describePage();
    const all = { ...defaults, ...fields };
    super(all);
    delete this.location_package;
    delete this.additional_seq_id_package;
    const { screen, devicePixelRatio, location } = pageWindow();
    Object.assign(this.h5_extra_attr, {
      host_product: getDefaultQpn(),
      resolution: getScreenResolution(),
      screen_width: absFloor(screen.width),
      screen_height: absFloor(screen.height),
      device_pixel_ratio: devicePixelRatio || 1,
      domain: location.origin,
      fromIframe: attempt(() => window.self !== window.top) ?? false,
      ...(typeof all.version_name === "string" && { app_version_name: all.version_name }),
    });
    if (isRecord(h5_extra_attr)) assignWritable(this.h5_extra_attr, h5_extra_attr);
  }

  override update(fields: unknown): void {
    super.update(fields);
    if (!isRecord(fields) || typeof fields.version_name !== "string") return;
    this.app_package.version_code = codeOfVersion(fields.version_name);
    this.h5_extra_attr.app_version_name = fields.version_name;
  }

  getVersionName(): unknown {
    return this.app_package.version_name;
  }

  /** Numbers a record of protocol 2, among all and among those of its kind. */
  setAdditionalSeqIdPackage(kind: string): void {
    this.additional_seq_id_package = {
      channel: 3,
      channel_seq_id: nextStoredCounter("SONDREL_CHANNEL_SEQ_ID_NORMAL"),
      custom_type: kind,
      custom_seq_id: nextStoredCounter(`SONDREL_V2_SEQ_ID_${kind}`),
    };
  }

  increaseH5SeqId(isCustom = false): void {
    const key = isCustom ? "SONDREL_H5_CUSTOM_SEQ_ID" : "SONDREL_H5_SEQ_ID";
    this.h5_extra_attr.client_timestamp = absFloor(Date.now());
    this.h5_extra_attr.seq_id = nextStoredCounter(key);
  }
}

function describePage() {
  const platform = getPlatformCode();
  const isInHostApp = isHostApp();
  const { userAgent, language } = pageWindow().navigator;
  return {
    platform,
    container: platform === 10 ? "WEB" : "H5",
    version_name: (isInHostApp && getCookie("appver", undefined, true)) || "",
    network_type: getNetworkType(),
    device_id: getDeviceId(),
    user_id: getCookie("userId"),
    global_id: (isInHostApp && getCookie("egid")) || "",
    app_package: { language },
    device_package: {
      os_version: parseUserAgent().os.version,
      model: getDeviceModel(),
      ua: userAgent,
    },
  };
}
