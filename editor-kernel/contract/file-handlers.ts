import type { EngineModule } from "./abi.ts";
import { FileStore, type FileStoreLog } from "./file-store.ts";
import type { WorkerHandlers } from "./protocol.ts";

/** What the requests for files and fonts do, in the engine's worker as on the page without one. */
export function fileHandlers(module: EngineModule, log: FileStoreLog) {
  const files = new FileStore(module.FS, log);
  return {
    store_file_content: ({ path, stream }) => files.storeFileContent(stream, path),
    store_file_content_auto_unzip: ({ path, stream }) =>
      files.storeFileContentAutoUnzip(stream, path),
    store_unzip_file_content: ({ papa, stream }) => files.storeUnzipFileContent(stream, papa),
    cwd: () => module.FS.cwd(),
    chdir: (folder) => files.chdir(folder),
    readFile: (path) => files.readFileContent(path),
    add_font: (font) => module._AddFont(font),
    async set_fonts(fonts) {
      const list = module.returnFontInfoVector();
      try {
        for (const font of fonts) list.push_back(font);
        await module._SetFonts(list);
      } finally {
        list.delete();
      }
    },
  } satisfies Partial<WorkerHandlers>;
}
