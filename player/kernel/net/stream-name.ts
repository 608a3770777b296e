import { parseURL } from "url-toolkit";
import { MediaBox } from "#player/base";
import { boxFromAddress, isHlsBox } from "../source/box.ts";

/** What the service writes into the names of its streams: "abc123_hd720.flv". */
interface StreamName {
  streamID: string;
  /** The settings that the stream was encoded with. */
  transcodingTpl: string;
  filename: string;
}

export function parseStreamName(address: string): StreamName {
  const filename = parseURL(address)?.path.split("/").at(-1) ?? "";
  const box = boxFromAddress(address);
  const template = validName(/_([a-z\d]+)_/i.exec(address)?.[1]);
  const isStream = box === MediaBox.flv || box === MediaBox.ts || isHlsBox(box);
  if (!isStream) return { streamID: "", transcodingTpl: template, filename };
  const pieces = filename.replace(/\..*$/s, "").split("_");
  const last = pieces.length > 1 ? pieces.pop() : undefined;
  return {
    streamID: validName(pieces.join("_")),
    transcodingTpl: last === undefined ? template : validName(last),
    filename,
  };
}

/** Anything else in its place is no name. */
function validName(text = ""): string {
  return /^[^_][\w-]*$/.test(text) ? text : "";
}
