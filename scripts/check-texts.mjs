// Fails when a screen passes a text to `t` or `rich` that i18n/texts/ doesn't hold: users of the
// other languages would read it in English.
import { execFileSync } from "node:child_process";
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { parseSync, Visitor } from "vite";

const textFolder = "i18n/texts";
const screens = ["app", "ui", "workflows", "editor", "player/view"];

const faults = [];
/** @type {Map<string, string>} */
const fileOfText = new Map();
for (const name of readdirSync(textFolder)) {
  for (const text of Object.keys(JSON.parse(readFileSync(`${textFolder}/${name}`, "utf8")))) {
    const other = fileOfText.get(text);
    if (other) faults.push(`${textFolder}/${name}: "${text}" stands in ${other} already`);
    fileOfText.set(text, name);
  }
}

const files = execFileSync("git", ["ls-files", "-co", "--exclude-standard", ...screens])
  .toString()
  .split("\n")
  .filter((file) => /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file) && existsSync(file));

for (const file of files) {
  const source = readFileSync(file, "utf8");
  if (!/\b(t|rich)\(/.test(source)) continue;
  const visitor = new Visitor({
    CallExpression({ callee, arguments: [argument] }) {
      // `t(…)` or, say, `translation.t(…)`
      const name = callee.type === "MemberExpression" ? callee.property : callee;
      if (name.type !== "Identifier" || !["t", "rich"].includes(name.name)) return;
      for (const text of textsOf(argument)) {
        if (fileOfText.has(text)) continue;
        const line = source.slice(0, callee.start).split("\n").length;
        faults.push(`${file}:${line}: ${textFolder} has no entry for ${JSON.stringify(text)}`);
      }
    },
  });
  visitor.visit(parseSync(file, source).program);
}

if (faults.length > 0) {
  console.error(faults.join("\n"));
  process.exit(1);
}

/**
 * The texts that an argument may turn out to be. Composed ones can't be known here.
 * @param {import("vite").ESTree.Argument | undefined} node
 * @returns {string[]}
 */
function textsOf(node) {
  switch (node?.type) {
    case "Literal":
      return typeof node.value === "string" && node.value ? [node.value] : [];
    case "TemplateLiteral":
      return node.expressions.length === 0
        ? node.quasis.map(({ value }) => value.cooked ?? "")
        : [];
    case "ConditionalExpression":
      return [...textsOf(node.consequent), ...textsOf(node.alternate)];
    case "LogicalExpression":
      return [...textsOf(node.left), ...textsOf(node.right)];
    case "ObjectExpression":
      return node.properties.flatMap((property) =>
        property.type === "Property" &&
        property.key.type === "Identifier" &&
        property.key.name === "text"
          ? textsOf(property.value)
          : [],
      );
    default:
      return [];
  }
}
