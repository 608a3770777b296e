import { toDataURL } from "qrcode";
import { useEffect, useState } from "react";
import { COMMUNITY_LINKS, CONTENT_URL } from "#app";
import { getLocale, type SourceText, useTranslation } from "#i18n";
import { Button, Dialog, DialogContent, DialogTitle, type IconName, QIconComponent } from "#ui";
import { languagePicture } from "./campaigns.ts";

const Descriptions: { title: SourceText; description: SourceText }[] = [
  {
    title: "Early Access & Co-Creation",
    description:
      "Join beta tests, and share material requests and product feedback directly with the dev team.",
  },
  {
    title: "Connect & Grow",
    description:
      "Exchange tips and viral strategies in real time with thousands of AI editors, e-commerce sellers, and content creators.",
  },
  {
    title: "Exclusive Marketing Inspiration",
    description:
      "Get first access to community-only music, sound effects, and video marketing ideas.",
  },
];

interface Community {
  name: string;
  title: SourceText;
  /** What its QR code holds. */
  code: string;
  /** The other one. */
  changeName: string;
  /** For those who read this on the device that they chat with. */
  link?: string;
}

const WeChatQRCode: Community = {
  name: "WeChat",
  title: "Scan to WeChat",
  code: COMMUNITY_LINKS.wechat,
  changeName: "Discord",
};
const DiscordQRCode: Community = {
  name: "Discord",
  title: "Scan to Discord",
  code: COMMUNITY_LINKS.discord,
  changeName: "WeChat",
  link: COMMUNITY_LINKS.discord,
};

const LinkPlatforms: readonly { name: string; icon: IconName; link: string }[] = [
  { name: "RedBook", icon: "lumora_common_system_redbook", link: COMMUNITY_LINKS.redbook },
  { name: "Twitter", icon: "lumora_common_system_twitter", link: COMMUNITY_LINKS.x },
  { name: "YouTube", icon: "lumora_common_system_youtube_video", link: COMMUNITY_LINKS.youtube },
  { name: "TikTok", icon: "lumora_common_system_tiktok", link: COMMUNITY_LINKS.tiktok },
];

interface ChristmasContactProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
}

/** Invites into the product's community chats. */
export function ChristmasContact({ open, onOpenChange }: ChristmasContactProps) {
  const { t } = useTranslation();
  const [{ name, title, code, changeName, link }, setCommunity] = useState(WeChatQRCode);
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogContent
        hideCloseButton
        aria-describedby={undefined}
        className="h-168 w-180 max-w-[calc(100vw-2rem)] grid-rows-[auto_1fr] p-8"
      >
        <img
          src={`${CONTENT_URL}events/contact-background.svg`}
          alt=""
          className="absolute inset-x-0 top-0 w-full"
        />
        <Button
          size="none"
          aria-label={t("Close")}
          className="absolute top-4 right-4 size-7 rounded-full bg-black/40 text-white hover:bg-black/60"
          onClick={() => onOpenChange(false)}
        >
          <QIconComponent name="lumora_common_system_close" className="size-3.5!" />
        </Button>
        <header className="relative flex flex-col items-center gap-4 pt-6 text-center text-white">
          <DialogTitle>
            <img
              src={languagePicture("contact-title", getLocale())}
              alt={t("Contact us")}
              className="h-12"
            />
          </DialogTitle>
          <p className="max-w-120 text-sm">
            {t("Dear Lumora creators, welcome to our official Discord/WeChat community!")}
          </p>
        </header>
        <div className="relative grid grid-cols-[1fr_16rem] items-center gap-8">
          <section className="flex flex-col gap-4">
            <h3 className="font-medium">{t("You'll get:")}</h3>
            <ul className="flex list-disc flex-col gap-4 pl-5 text-sm">
              {Descriptions.map(({ title, description }) => (
                <li key={title}>
                  <p className="font-medium">{t(title)}</p>
                  <p className="text-foreground-secondary">{t(description)}</p>
                </li>
              ))}
            </ul>
          </section>
          <section className="flex flex-col items-center gap-4 rounded-xl border bg-container p-5 text-center text-sm">
            <p className="font-medium">
              {t(title)}
              {link && (
                <>
                  {" ("}
                  <a href={link} target="_blank" rel="noreferrer" className="text-brand underline">
                    {t("link")}
                  </a>
                  )
                </>
              )}
            </p>
            <p>
              {t("Change to")}{" "}
              <Button
                variant="link"
                size="none"
                className="underline"
                onClick={() => setCommunity(changeName === "WeChat" ? WeChatQRCode : DiscordQRCode)}
              >
                {changeName}
              </Button>
            </p>
            <QRCode content={code} name={name} />
            <p className="text-foreground-secondary text-xs">
              {t("Limited spots available. Join now and double your creative efficiency!")}
            </p>
            <div className="flex gap-2">
              {LinkPlatforms.map(({ name, icon, link }) => (
                <Button key={name} asChild size="none" className="size-6.5">
                  <a href={link} target="_blank" rel="noreferrer" aria-label={name}>
                    <QIconComponent name={icon} size={16} />
                  </a>
                </Button>
              ))}
            </div>
          </section>
        </div>
      </DialogContent>
    </Dialog>
  );
}

function QRCode({ content, name }: { content: string; name: string }) {
  const [picture, setPicture] = useState<string>();
  useEffect(() => {
    let isReplaced = false;
    toDataURL(content, { margin: 1, width: 216 }).then(
      (address) => isReplaced || setPicture(address),
      (error) => console.error("The QR code can't be drawn:", error),
    );
    return () => {
      isReplaced = true;
    };
  }, [content]);
  return <img src={picture} alt={name} className="size-27 rounded-md" />;
}
