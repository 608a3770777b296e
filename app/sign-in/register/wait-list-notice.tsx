/*
 * Chooses one of three notices by the waitlist entry: without one, a link to join; with the
 * questions answered, a request to wait; otherwise a link to the questionnaire. The links open a
 * new window, so the sign-in form stays as it was.
 */
import type { WaitListAnswer } from "#app/contract";
import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";
import { websiteAddress } from "../../desktop.ts";
import { waitListPath } from "../../router/paths.ts";
import { DEFAULT_NEW_PATH } from "../../settings.ts";
import { textLink } from "../forms/sign-in-form.tsx";

interface WaitListNoticeProps {
  email: string;
  entry: WaitListAnswer["wait_user"];
}

/** What an address can do that is not admitted to the beta. */
export function WaitListNotice({ email, entry }: WaitListNoticeProps) {
  const { t } = useTranslation();
  if (!entry) {
    return (
      <>
        {t("Lumora is in beta testing. Please join the")}{" "}
        <NewWindowLink address={websiteAddress()} text={t("Waitlist")} />
      </>
    );
  }
  if (entry.is_submitted_questions === 1) return t("You're already on the waitlist. Please wait.");
  const questionnaire = `${location.origin}${DEFAULT_NEW_PATH}${waitListPath}?email=${encodeURIComponent(email)}`;
  return (
    <>
      {t("Not yet added to the beta list. Complete the quick")}{" "}
      <NewWindowLink address={questionnaire} text={t("Questionnaire")} />{" "}
      {t("to speed up your access!")}
    </>
  );
}

/**
 * `noreferrer` keeps the opened page from learning this one's address and from reaching its
 * window.
 */
function NewWindowLink({ address, text }: { address: string; text: string }) {
  return (
    <a href={address} target="_blank" rel="noreferrer" className={textLink}>
      {text}
      <QIconComponent
        name="lumora_common_system_portal_arrow_rightup"
        size={10}
        className="ml-0.5 inline"
      />
    </a>
  );
}
