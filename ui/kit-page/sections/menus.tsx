/*
 * Shows a dropdown menu with its kinds of entries, a tool button and a user guide. The checkbox
 * and the radio entries are controlled: a choice goes to the state in Menus and comes back as the
 * new mark. The guide's content is borrowed from two entries of the manager's hover guides.
 */
import { useState } from "react";
import { Button } from "../../button.tsx";
import {
  DropdownMenu,
  DropdownMenuCheckboxItem,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
  DropdownMenuTrigger,
} from "../../dropdown-menu.tsx";
import { QIconComponent } from "../../icon.tsx";
import { ToolButton } from "../../tool-button.tsx";
import { UserGuideTooltip } from "../../user-guide.tsx";
import { userGuideManager } from "../../user-guide-manager.ts";

/**
 * Read once, when the module loads, so an entry put in later doesn't show. The empty defaults let
 * the two lists be joined even if an entry is undefined; with both undefined the guide gets an
 * empty list.
 */
const { toggle_in_editor_header: firstStep = [], smarttrim_in_editor_header: lastStep = [] } =
  userGuideManager.hoverGuideConfig;

export function Menus() {
  // Both states live outside the menu's content, so the choices outlast its closing.
  const [snapping, setSnapping] = useState(true);
  // Has to equal the value of one of the radio entries, "high" or "low", or none is marked.
  const [quality, setQuality] = useState("high");
  // With asChild the trigger lends its behaviour to the Button inside it instead of drawing a
  // button around it, which would nest two. The guide joins the lists in order, the header
  // toggle's steps before those of smarttrim.
  return (
    <div className="flex flex-wrap gap-3">
      <DropdownMenu>
        <DropdownMenuTrigger asChild>
          <Button>Menu</Button>
        </DropdownMenuTrigger>
        <DropdownMenuContent align="start" className="w-56">
          <DropdownMenuLabel>Project</DropdownMenuLabel>
          <DropdownMenuItem>
            <QIconComponent name="lumora_common_system_copy" size={16} />
            Duplicate
          </DropdownMenuItem>
          <DropdownMenuItem inset>Rename</DropdownMenuItem>
          <DropdownMenuItem inset isActive>
            English
          </DropdownMenuItem>
          <DropdownMenuItem inset disabled>
            Share
          </DropdownMenuItem>
          <DropdownMenuSeparator />
          <DropdownMenuCheckboxItem checked={snapping} onCheckedChange={setSnapping}>
            Snap to clips
          </DropdownMenuCheckboxItem>
          <DropdownMenuSub>
            <DropdownMenuSubTrigger inset>Preview quality</DropdownMenuSubTrigger>
            <DropdownMenuSubContent>
              <DropdownMenuRadioGroup value={quality} onValueChange={setQuality}>
                <DropdownMenuRadioItem value="high">High</DropdownMenuRadioItem>
                <DropdownMenuRadioItem value="low">Low</DropdownMenuRadioItem>
              </DropdownMenuRadioGroup>
            </DropdownMenuSubContent>
          </DropdownMenuSub>
        </DropdownMenuContent>
      </DropdownMenu>
      <ToolButton label="Undo the last change" icon="lumora_common_system_arrow_undo" />
      <UserGuideTooltip
        userGuideKey="kit_page"
        enabled
        contentConfig={[...firstStep, ...lastStep]}
        side="right"
      >
        <Button>User guide</Button>
      </UserGuideTooltip>
    </div>
  );
}
