import type { PageUrlPackage } from "../../logger/page.ts";
import type { Sondrel } from "../../logger/sondrel.ts";
import { mapPage, maskAddresses, splitPageAddress } from "../../shared/address.ts";
import { isRecord, parseJson } from "../../shared/records.ts";
import type { SentRecord } from "./vantrel-record.ts";

/** Completes a record that was held back with what is known by now. */
export function releaseRecord(
  { base_href = "", ...record }: SentRecord,
  sondrel: Sondrel,
  referrer?: PageUrlPackage,
): SentRecord {
  const { commonPackage, logConfig } = sondrel;
  const own = parseJson(record.h5_extra_attr ?? "");
  const split = splitPageAddress(maskAddresses(base_href));
  const mapped = mapPage(logConfig.urlMap, split.page || base_href, split);
  record.dimension.app_version_name = commonPackage.app_package.version_name;
  return {
    ...record,
    h5_extra_attr: JSON.stringify(commonPackage.getH5ExtraAttr(isRecord(own) ? own : {})),
    url_package: { page: mapped.page ?? split.page },
    refer_url_package: referrer?.toJSON(),
  };
}
