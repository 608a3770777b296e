import { Link, useSearchParams } from "react-router";
import {
  COMMUNITY_LINKS,
  homePath,
  LoginBanner,
  reporter,
  submitWaitlistQuery,
  useErrorToast,
  WEBSITE_URL,
  WINDOW_HEIGHT,
  WordmarkLogo,
} from "#app";
import type { WaitListForm } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, cn, type IconName, QIconComponent } from "#ui";
import { WaitListQuestionnaire } from "./wait-list-questionnaire.tsx";

const WaitListSocialLinks: readonly { name: string; icon: IconName; link: string }[] = [
  { name: "X", icon: "lumora_common_system_twitter", link: COMMUNITY_LINKS.x },
  { name: "Discord", icon: "lumora_common_system_discord", link: COMMUNITY_LINKS.discord },
  { name: "Youtube", icon: "lumora_common_system_youtube_video", link: COMMUNITY_LINKS.youtube },
  { name: "TikTok", icon: "lumora_common_system_tiktok", link: COMMUNITY_LINKS.tiktok },
];

/** Lets somebody on the wait list answer a few questions. Nobody needs to be signed in. */
export function WaitList() {
  const { t } = useTranslation();
  const [query] = useSearchParams();
  const showError = useErrorToast();
  const email = query.get("email");

  const submit = async (answers: WaitListForm["answers"]) => {
    if (!email) return;
    try {
      await submitWaitlistQuery(answers, email);
    } catch (error) {
      showError(error);
      return;
    }
    const datetime = new Date().toUTCString();
    reporter.onSubmitWaitlistQuery({ email, formData: answers, datetime });
    location.replace(`${WEBSITE_URL}result/wait-list?email=${encodeURIComponent(email)}`);
  };

  const icon = <QIconComponent name="lumora_common_system_portal_waitlist" size={32} />;
  return (
    // The banner and the wordmark are made for a dark ground.
    <div className={cn("dark flex bg-background text-foreground", WINDOW_HEIGHT)}>
      <LoginBanner />
      <div className="relative flex min-w-0 flex-1 flex-col overflow-y-auto p-8">
        <Link to={homePath} className="absolute top-8 left-8 rounded-md max-md:hidden">
          <WordmarkLogo title="Lumora" />
        </Link>
        <main className="m-auto flex w-full flex-col items-center gap-6 pt-16 text-center text-sm">
          <span className="md:hidden">{icon}</span>
          <h1 className="flex items-center gap-2 font-semibold text-2xl">
            <span>
              {t("You're on the")}&nbsp;
              <span className="bg-brand-gradient bg-clip-text text-transparent">
                {t("waitlist")}!
              </span>
            </span>
            <span className="max-md:hidden">{icon}</span>
          </h1>
          <div className="text-foreground-secondary">
            <p>
              {t("You're on the waitlist with")}{" "}
              <span className="break-all text-foreground">{email || "email"}</span>.{" "}
              <span className="max-md:block">{t("Want to jump to the front of the line?")}</span>
            </p>
            <p>{t("Complete these 5 questions for exclusive Early Access!")}</p>
          </div>
          <div className="flex w-full justify-center text-left">
            <WaitListQuestionnaire onSubmit={submit} />
          </div>
          <div className="flex gap-4">
            {WaitListSocialLinks.map(({ name, icon, link }) => (
              <Button key={name} asChild variant="icon" size="icon">
                <a href={link} target="_blank" rel="noreferrer" aria-label={name}>
                  <QIconComponent name={icon} size={20} />
                </a>
              </Button>
            ))}
          </div>
        </main>
      </div>
    </div>
  );
}
