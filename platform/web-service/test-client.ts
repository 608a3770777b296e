import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { TestControl } from "./test-control.ts";
import { startWebService, type WebService, type WebServiceSettings } from "./web-service.ts";

type ControlledService = WebService & { control: TestControl };

/** A service of its own with a fresh folder, asked over HTTP as the page asks it. */
export class TestClient {
  readonly dataFolder = mkdtempSync(join(tmpdir(), "web-service-"));
  #service?: ControlledService;

  constructor(private readonly settings: WebServiceSettings = {}) {}

  get service(): ControlledService {
    if (!this.#service) throw new Error("The service was not started");
    return this.#service;
  }

  async start(): Promise<void> {
    const { dataFolder } = this;
    const settings = this.settings;
    const control = new TestControl();
    const options = { port: 0, staticPort: 0, dataFolder, settings, gate: control };
    this.#service = { ...(await startWebService(options)), control };
  }

  async restart(): Promise<void> {
    await this.service.close();
    await this.start();
  }

  async end(): Promise<void> {
    await this.#service?.close();
    rmSync(this.dataFolder, { recursive: true });
  }

  /** @param call method and path, as in "GET account" */
  async ask(call: string, sent?: object, token?: string) {
    const [method = "", path] = call.split(" ");
    const answer = await fetch(`${this.service.address}/${path}`, {
      method,
      headers: {
        "Content-Type": "application/json",
        ...(token && { Authorization: `Bearer ${token}` }),
      },
      body: sent && JSON.stringify(sent),
    });
    return { status: answer.status, data: await answer.json() };
  }

  /** Asks for a code and reads it in the newest mail. */
  async mailedCode(email: string, scene: string): Promise<string> {
    const { status } = await this.ask("POST account/mail-code", { email, scene });
    const mail = this.service.mails().findLast(({ to }) => to === email.toLowerCase());
    const code = /\d{6}/.exec(mail?.text ?? "")?.[0];
    if (status !== 200 || !code) throw new Error(`No code was mailed to ${email}`);
    return code;
  }

  /** Registers the address and signs in: answers the bearer token. */
  async signUp(email: string, password = "Secret-1234"): Promise<string> {
    const validate_code = await this.mailedCode(email, "REGISTER");
    await this.ask("POST account/register", { email, password, validate_code });
    const { data } = await this.ask("POST account/login", { username: email, password });
    return data.access_token;
  }

  /** Uploads a file as a page does. */
  async store(
    filename: string,
    bytes: Buffer,
    token: string,
  ): Promise<{ id: string; key: string }> {
    const { data } = await this.ask("POST uploads", { files: [{ filename }] }, token);
    const { bucket, key } = data.keys[0];
    await fetch(`${this.service.address}/storage/${bucket}/${key}`, {
      method: "PUT",
      headers: { Authorization: `Bearer ${token}` },
      body: new Uint8Array(bytes),
    });
    return { id: data.business_id, key };
  }
}
