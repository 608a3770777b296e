/*
 * Shows the widgets for choosing: tabs and toggle groups in two looks each, then single toggles
 * and switches. They get only starting values, so each keeps its own state and nothing is reported
 * back here.
 */
import { Switch } from "../../switch.tsx";
import { Tabs, TabsContent, TabsList, TabsTrigger } from "../../tabs.tsx";
import { Toggle } from "../../toggle.tsx";
import { ToggleGroup, ToggleGroupItem } from "../../toggle-group.tsx";

const ratios = ["9:16", "1:1", "16:9"];

export function Choices() {
  // The starting values must match an entry: "videos" names a tab and "1:1" one of the ratios.
  // Just the videos tab has content, so choosing another leaves the space below empty. The "as
  // const" lists keep the names literal, as the style and variant props need.
  return (
    <div className="flex flex-col items-start gap-6">
      {(["default", "gradient-bottom"] as const).map((style) => (
        <Tabs key={style} defaultValue="videos">
          <TabsList style={style}>
            <TabsTrigger value="all">All</TabsTrigger>
            <TabsTrigger value="videos">Videos and clips</TabsTrigger>
            <TabsTrigger value="images">Images</TabsTrigger>
            <TabsTrigger value="shared" disabled>
              Shared
            </TabsTrigger>
          </TabsList>
          <TabsContent value="videos" className="text-foreground-secondary text-sm">
            Your newest videos come first.
          </TabsContent>
        </Tabs>
      ))}
      {(["default", "outline"] as const).map((variant) => (
        <ToggleGroup key={variant} type="single" defaultValue="1:1" variant={variant}>
          {ratios.map((ratio) => (
            <ToggleGroupItem key={ratio} value={ratio}>
              {ratio}
            </ToggleGroupItem>
          ))}
        </ToggleGroup>
      ))}
      <div className="flex items-center gap-4">
        <Toggle defaultPressed>Bold</Toggle>
        <Toggle>Italic</Toggle>
        <Switch aria-label="Captions" defaultChecked />
        <Switch aria-label="Music" />
        <Switch aria-label="Locked" disabled />
      </div>
    </div>
  );
}
