import { page } from "./layout.ts";

const community = ["WeChat", "Discord", "X", "YouTube", "TikTok", "RedBook"].map(
  (name): [string, string] => [
    `/community/${name.toLowerCase()}`,
    page(`Lumora on ${name}`, "<p>This page stands in for the one on that network.</p>"),
  ],
);

/** Plain pages of the website, by path. */
export const documents = new Map([
  ...community,
  [
    "/",
    page(
      "Lumora",
      `<p>Create and edit videos with AI. Lumora is in beta testing.</p>
<p>This page stands in for the website, where people put their address on the wait list.</p>`,
    ),
  ],
  [
    "/docs/privacy",
    page(
      "Privacy policy",
      `<p>What Lumora keeps, and why.</p>
<h2>Your account</h2>
<p>Your e-mail address, your name and your preferences. Your password is stored as a hash only.</p>
<h2>Your media and projects</h2>
<p>The files that you upload and the projects that you make from them. Only your account can open
them. Deleting a project deletes its video too.</p>
<h2>This service</h2>
<p>It runs on your own computer and keeps its data in one folder there. Nothing leaves the computer.</p>`,
    ),
  ],
  [
    "/result/wait-list",
    page(
      "Thank you!",
      "<p>Your answers have been saved. We will write to you as soon as your place is ready.</p>",
    ),
  ],
]);
