import { escapeMarkup } from "../http/escape-markup.ts";

/** @param content trusted markup: whoever builds it escapes what came from outside */
export function page(title: string, content: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeMarkup(title)}</title>
<style>
  :root { color-scheme: dark; }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #0e0e10;
    color: #ededf0; font: 16px/1.6 system-ui, sans-serif; }
  main { box-sizing: border-box; width: min(100%, 640px); padding: 48px 32px; }
  h1 { margin: 0 0 16px; font-size: 28px; line-height: 1.25; }
  h2 { margin: 32px 0 4px; font-size: 17px; }
  p { margin: 0 0 16px; color: #b9b9c2; }
  form { display: flex; gap: 12px; margin-top: 32px; }
  button { padding: 10px 24px; border: 1px solid #383840; border-radius: 8px; background: none;
    color: inherit; font: inherit; cursor: pointer; }
  button.primary { border-color: #a79ef8; background: #a79ef8; color: #100e1f; }
  button:focus-visible { outline: 2px solid #ededf0; outline-offset: 2px; }
</style>
<main>
<h1>${escapeMarkup(title)}</h1>
${content}
</main>
</html>
`;
}
