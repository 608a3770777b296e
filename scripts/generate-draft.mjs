// Writes the draft's message classes and their types from draft/draft.proto.
// Run it after each change of that file: node scripts/generate-draft.mjs [another folder for them]
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import protobuf from "protobufjs";
import pbjs from "protobufjs-cli/pbjs.js";

const folder = fileURLToPath(new URL("../draft/", import.meta.url));
const PACKAGE_NAME = "vesk.bm.draft.model";
const NOTICE = "// Generated from draft.proto by scripts/generate-draft.mjs. Don't edit.\n";

/** @returns {Promise<Record<string, string>>} file name to text */
async function generateDraft() {
  const schema = join(folder, "draft.proto");
  const { root } = protobuf.parse(readFileSync(schema, "utf8"), {
    keepCase: true,
    alternateCommentMode: true,
  });
  const declared = root.lookup(PACKAGE_NAME);
  if (!(declared instanceof protobuf.Namespace)) throw new Error(`${PACKAGE_NAME} is missing`);
  const types = declared.nestedArray.filter(
    (item) => item instanceof protobuf.Type || item instanceof protobuf.Enum,
  );
  return {
    "draft.generated.js": NOTICE + (await classes(schema, types)),
    "draft.generated.d.ts": NOTICE + declarations(types),
  };
}

/** @param {string} schema @param {(protobuf.Type | protobuf.Enum)[]} types */
async function classes(schema, types) {
  /** @type {(args: string[]) => Promise<string | undefined>} */
  const run = promisify(pbjs.main);
  const flags = "comments convert delimited typeurl service".split(" ").map((f) => `--no-${f}`);
  const options = ["-t", "static-module", "-w", "esm", "-r", "draft", "--keep-case"];
  const dependency = ["--dependency", "./protobuf.ts"];
  const code = await run([...options, ...dependency, ...flags, schema]);
  if (!code) throw new Error("pbjs wrote nothing");
  const names = types.map((type) => type.name).join(", ");
  return `${code
    .replace("export const vesk", "const vesk")
    .replace(/export \{[^}]*\};?\s*$/, "")
    // A missing sub-message reads as undefined, like on a plain record.
    .replace(/(\.prototype\.\w+ = )null;/g, "$1$undefined;")
    // Decoding gives plain records, so that an absent number stays absent instead of reading 0.
    .replace(/_target \|\| new \$root\.[\w.]+\(\)/g, "_target || {}")
    // Integers are checked against the width of their field, and ids are numbers only.
    .replace(
      /if \(!\$util\.isInteger\((message\.\w+)\)\)(\s*return "\w+: integer expected")/g,
      "if (!$protobuf.isInt32($1))$2",
    )
    .replace(
      /if \(!\$util\.isInteger\((message\.\w+)\) && .*(\s*return "\w+: integer)\|Long expected"/g,
      'if (!$protobuf.isInt64($1))$2 expected"',
    )
    .trimEnd()}\n\nexport const { ${names} } = vesk.bm.draft.model;\n`;
}

/** @param {(protobuf.Type | protobuf.Enum)[]} types */
function declarations(types) {
  const texts = types.map((type) => {
    if (type instanceof protobuf.Enum) {
      const values = Object.entries(type.values).map(([name, value]) => `  ${name} = ${value},\n`);
      return `${comment(type)}export enum ${type.name} {\n${values.join("")}}\n`;
    }
    const fields = type.fieldsArray.map(
      (field) => `${comment(field, "  ")}  ${field.name}?: ${typeOf(field)};\n`,
    );
    const body = fields.length > 0 ? `interface ${type.name} {\n${fields.join("")}}` : "";
    return `${comment(type)}export ${body || `type ${type.name} = Record<string, never>;`}
export const ${type.name}: MessageType<${type.name}>;\n`;
  });
  return `import type { MessageType } from "./message-type.ts";\n\n${texts.join("\n")}`;
}

/** @param {protobuf.Field} field */
function typeOf(field) {
  /** @type {Record<string, string>} */
  const scalars = { double: "number", int32: "number", int64: "number", bool: "boolean" };
  return (scalars[field.type] ?? field.type) + (field.repeated ? "[]" : "");
}

/** @param {protobuf.ReflectionObject} item @param {string} indent */
function comment(item, indent = "") {
  return item.comment ? `${indent}/** ${item.comment.replaceAll("\n", " ")} */\n` : "";
}

const [, , target = folder] = process.argv;
for (const [name, text] of Object.entries(await generateDraft()))
  writeFileSync(join(target, name), text);
