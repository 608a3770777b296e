/** What opens over a page: dialogs, alerts, side sheets, guides with buttons, menus and lists. */
const OPENED = "[role=dialog], [role=alertdialog], [role=menu], [role=listbox]";
/** What is written would go on in whatever takes the focus. */
const WRITTEN = "input:focus, textarea:focus";

/** Whatever opens by itself waits until this is false, so that it never covers what a user is busy with. */
export function isAnythingOpen(): boolean {
  return document.querySelector(`${OPENED}, ${WRITTEN}`) !== null;
}
