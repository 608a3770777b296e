// `npm start`: sets up what is missing, then runs the application.
import "./setup.mjs";

console.log("Starting Lumora");
// Only now is it certain that packages are there.
const { register } = await import("tsx/esm/api");
register();
const { runApplication } = await import("./run-application.ts");
await runApplication();
