import {
  mapPage,
  maskAddresses,
  type PageMap,
  pageAddress,
  splitPageAddress,
} from "../shared/address.ts";
import { newId } from "../shared/identity.ts";
import { type Fields, ownMember } from "../shared/records.ts";

const pageTypes: Readonly<Record<string, number>> = { native: 1, web: 2, mina: 3 };

/** A page as records carry it. */
export interface UrlPackageJson {
  page?: string;
  /** Protocol 2's name of the page. */
  page2?: string;
  identity: string;
  page_type: number;
  /** JSON text. */
  params?: string;
  category?: string;
}

export interface PageInput {
  page?: string;
  params?: Fields;
}

/** A page that the user is on or came from. Each visit has its own identity. */
export class UrlPackage {
  page = "";
  identity = "";
  readonly page_type: number;
  params?: Fields;
  category?: string;

  constructor({ page, params }: PageInput = {}, type = "web") {
    this.page_type = ownMember(pageTypes, type) ?? 0;
    this.update(page, params);
  }

  generatePageId(): string {
    return newId();
  }

  update(page?: string, params?: Fields): void {
    if (page && page !== this.page) {
      this.page = page;
      this.identity = this.generatePageId();
    }
    if (params) this.params = { ...this.params, ...params };
  }

  toJSON(): UrlPackageJson {
    const { page, identity, page_type, params, category } = this;
    return { page, identity, page_type, params: params && JSON.stringify(params), category };
  }
}

export class PageUrlPackage extends UrlPackage {
  /** @param pages names the pages that are given by their address */
  constructor(input: string | PageInput = {}, type = "web", pages?: PageMap) {
    super({}, type);
    this.identity = this.generatePageId();
    if (typeof input !== "string") {
      this.page = input.page ?? "";
      this.params = input.params;
      return;
    }
    const address = maskAddresses(input);
    const split = splitPageAddress(address);
    this.page = split.page;
    this.params = split.params;
    if (!pages) return;
    const mapped = mapPage(pages, address, split);
    this.update(mapped.page, mapped.params);
  }

  /** Adds the window's address to the parameters. */
  attachUrl(): void {
    const address = pageAddress();
    this.params = { ...this.params };
    if (!address) return;
    if (!Object.hasOwn(this.params, "origin_url")) this.params.origin_url = address;
    this.params.origin_pathname = splitPageAddress(address).page;
  }

  /** The window's own address, whatever name the page has. */
  getRealUrlPackage() {
    const url = pageAddress();
    const { page, params: query = {} } = splitPageAddress(url);
    const { page_type, identity } = this;
    return { page, params: { page_code: this.page, url, query, ...query }, page_type, identity };
  }
}
