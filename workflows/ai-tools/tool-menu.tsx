import { useState } from "react";
import { useNavigate } from "react-router";
import { homePath, UserInfo } from "#app";
import { useTranslation } from "#i18n";
import { ConfirmAlert, QIconComponent, Sheet, SheetContent, SheetTrigger, ToolButton } from "#ui";
import type { AiTool } from "./ai-tools.ts";
import { ToolList } from "./tool-list.tsx";

interface ToolMenuProps {
  tools: readonly AiTool[];
  /** The id of the current one. */
  tool: string;
  /** Whether leaving would lose what was entered. */
  onIsNeedConfirm: () => boolean;
}

/** The rail at the left edge, with the way home and to the other tools. */
export function ToolMenu({ tools, tool, onIsNeedConfirm }: ToolMenuProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [isOpen, setOpen] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const leave = () => void navigate(homePath);
  return (
    <nav className="flex w-20 shrink-0 flex-col items-center gap-4 border-r bg-neutral-1 py-4">
      <ToolButton
        label={t("Home")}
        icon="lumora_common_system_home_o"
        iconSize={20}
        side="right"
        onClick={() => (onIsNeedConfirm() ? setAsking(true) : leave())}
      />
      <Sheet open={isOpen} onOpenChange={setOpen}>
        <SheetTrigger
          aria-label={t("AI Tools")}
          className="flex w-full flex-1 cursor-pointer items-center justify-center hover:bg-hover"
        >
          <QIconComponent
            name={`lumora_common_system_${isOpen ? "collapse2" : "expend2"}`}
            size={20}
          />
        </SheetTrigger>
        <SheetContent
          side="left"
          aria-describedby={undefined}
          className="top-(--desktop-title-bar-height,0px) left-20 w-80"
        >
          <ToolList
            tools={tools}
            tool={tool}
            onChoose={({ id, reportMenu }) => {
              reportMenu();
              void navigate(`/tools/${id}`);
              setOpen(false);
            }}
          />
        </SheetContent>
      </Sheet>
      <UserInfo mode="avatar" />
      <ConfirmAlert
        open={isAsking}
        type="info"
        desc={t("Your unsaved changes will be lost. Are you sure you want to exit?")}
        okText={t("Sure")}
        onContinue={leave}
        onCancel={() => setAsking(false)}
      />
    </nav>
  );
}
