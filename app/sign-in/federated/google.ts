import type {
  CodeClientConfig,
  CodeResponse,
  CredentialResponse,
  GsiButtonConfiguration,
  IdConfiguration,
} from "@react-oauth/google";
import { LOGIN_TYPE_GOOGLE } from "../../service/sign-in-states.ts";
import { GOOGLE_AUTH_CLIENT_ID, USE_GOOGLE_IDENTIFY_SERVICE } from "../../settings.ts";
import { newRedirectState, returnAddress } from "./redirect.ts";

declare global {
  interface Window {
    /** There once Google's script has loaded. */
    google?: {
      accounts: {
        id?: {
          initialize(config: IdConfiguration): void;
          renderButton(parent: HTMLElement, look: GsiButtonConfiguration): void;
          prompt(): void;
        };
        oauth2: {
          initCodeClient(config: CodeClientConfig & { error_callback(): void }): {
            requestCode(): void;
          };
        };
      };
    };
  }
}

const googleUxMode = "redirect";

interface GoogleAnswers {
  onCredential(credential: string): void;
  onCode(code: string): void;
  onFailure(): void;
}

/** Signs in by Google's prompt, whose button is drawn into `place`, or by a visit of Google's page. */
export function startGoogleLogin(place: HTMLElement, answers: GoogleAnswers): void {
  const accounts = window.google?.accounts;
  if (!accounts) {
    console.warn("Google Identity Services not loaded");
    return;
  }

  if (accounts.id && USE_GOOGLE_IDENTIFY_SERVICE) {
    accounts.id.initialize({
      client_id: GOOGLE_AUTH_CLIENT_ID,
      auto_select: false,
      cancel_on_tap_outside: true,
      callback: ({ credential }: CredentialResponse) =>
        credential ? answers.onCredential(credential) : answers.onFailure(),
    });
    accounts.id.renderButton(place, {
      theme: "outline",
      size: "large",
      text: "signin_with",
      shape: "rectangular",
      logo_alignment: "left",
    });
    try {
      accounts.id.prompt();
    } catch (error) {
      console.error("Google's prompt could not be shown", error);
    }
    return;
  }

  // A client of its own for each press, because it keeps its `state`.
  const client = accounts.oauth2.initCodeClient({
    client_id: GOOGLE_AUTH_CLIENT_ID,
    scope: "openid profile email",
    ux_mode: googleUxMode,
    redirect_uri: returnAddress(),
    state: newRedirectState(LOGIN_TYPE_GOOGLE),
    callback: ({ code, error }: CodeResponse) =>
      code && !error ? answers.onCode(code) : answers.onFailure(),
    error_callback: answers.onFailure,
  });
  client.requestCode();
}
