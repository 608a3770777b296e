/** For a panel that opens: a control that got the focus would open its tooltip over what is to be seen. */
export function focusPanel(event: Event) {
  event.preventDefault();
  if (event.currentTarget instanceof HTMLElement) event.currentTarget.focus();
}
