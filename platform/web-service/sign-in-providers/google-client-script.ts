/**
 * Takes the place of "https://accounts.google.com/gsi/client" where that can't be reached: the same
 * global with the operations that the application uses, leading to this service's pages.
 */
export function googleClientScript(origin: string): string {
  return `(() => {
  const service = ${JSON.stringify(`${origin}/sign-in/google`)};
  let identity;
  const key = "google-stand-in-visitor";
  async function giveCredential() {
    const visitor = (localStorage[key] ??= crypto.randomUUID());
    const answer = await fetch(service + "/credential", { method: "POST", body: visitor });
    identity?.callback?.({ credential: await answer.text() });
  }
  function renderButton(parent) {
    const button = document.createElement("div");
    button.role = "button";
    button.tabIndex = 0;
    button.textContent = "Sign in with Google";
    button.addEventListener("click", giveCredential);
    parent.replaceChildren(button);
  }
  function initCodeClient({ client_id, redirect_uri, state = "" }) {
    const query = new URLSearchParams({ client_id, redirect_uri, state });
    return { requestCode: () => location.assign(service + "?" + query) };
  }
  window.google = {
    accounts: {
      id: { initialize: (config) => { identity = config; }, renderButton, prompt() {}, cancel() {} },
      oauth2: { initCodeClient },
    },
  };
})();
`;
}
