/** What opens over a page: dialogs, alerts, side sheets, guides with buttons, menus and lists. */
const OPENED = "[role=dialog], [role=alertdialog], [role=menu], [role=listbox]";
/** What the user has asked for, and what is pressed and may ask for something. */
const COMING = "[aria-busy=true], button:active, a:active";
/** What is written would go on in whatever takes the focus. */
const WRITTEN = "input:focus, textarea:focus, [contenteditable]:focus";

/** Whatever opens by itself waits until this is false, so that it never gets in the user's way. */
export function isUserBusy(): boolean {
  return document.querySelector(`${OPENED}, ${COMING}, ${WRITTEN}`) !== null;
}
