// `npm run dev`: the application with reload on change and the developer tools.
import "./setup.mjs";

// Only now is it certain that packages are there.
const { register } = await import("tsx/esm/api");
register();
const { runApplication } = await import("./run-application.ts");
await runApplication({ development: true });
