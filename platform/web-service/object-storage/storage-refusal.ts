/** Answered as an error record of the storage protocol, with one of its codes. */
export class StorageRefusal extends Error {
  constructor(
    readonly code: string,
    message: string,
    readonly status = 400,
  ) {
    super(message);
    this.name = "StorageRefusal";
  }
}
