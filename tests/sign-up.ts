import type { Application } from "./open-application.ts";

/** Registers an account and signs the application in, past the forms. */
export async function signUp({ page, service }: Application, email: string): Promise<void> {
  const post = async (operation: string, sent: object) => {
    const answer = await fetch(`${service.address}/account/${operation}`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify(sent),
    });
    if (!answer.ok) throw new Error(`${operation} was answered with status ${answer.status}`);
    return answer.json();
  };
  await post("mail-code", { email, scene: "REGISTER" });
  const validate_code = /\d{6}/.exec(service.mails().at(-1)?.text ?? "")?.[0];
  const password = "Secret-1234";
  await post("register", { email, password, validate_code });
  const { access_token: token } = await post("login", { username: email, password });

  // As when another window has signed in: the page asks who it is when its window is used again.
  await page.evaluate((token) => {
    localStorage.setItem("lumora-token", token);
    dispatchEvent(new Event("focus"));
  }, token);
  await page.getByRole("button", { name: "Home", exact: true }).waitFor();
}
