/** What reports say about the kernel itself. */
export const kernelPackage = {
  packName: "index_es",
  version: "3.3.40",
  buildTime: import.meta.env.VITE_BUILD_TIME ?? "",
  /** Kernels that are alive in this page. */
  instanceCount: 0,
};
