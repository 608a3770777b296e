import { dataURLtoBlob } from "../lib/files.ts";

/** The address of the picture in what was dragged or copied out of another page. */
export function pictureAddressIn(data: DataTransfer): string | undefined {
  // In a document of its own, where no script runs and nothing loads: it may come from any page.
  const fragment = new DOMParser().parseFromString(data.getData("text/html"), "text/html");
  const address = fragment.querySelector("img")?.getAttribute("src") ?? "";
  return /^(data:image|http)/i.test(address) ? address : undefined;
}

/** The picture at a web or data address as a file. */
export async function fetchPicture(
  address: string,
  name: string,
  signal?: AbortSignal,
): Promise<File> {
  if (address.startsWith("data:")) {
    const data = dataURLtoBlob(address);
    if (!data) throw new Error("The picture's data can't be read");
    return new File([data], name, { type: "image/png" });
  }
  const answer = await fetch(address, { signal });
  if (!answer.ok) throw new Error(`The picture was answered with status ${answer.status}`);
  const data = await answer.blob();
  return new File([data], name, { type: data.type });
}
