/** Answered as an error record of the storage protocol, with one of its codes. */
export class StorageRefusal extends Error {
  readonly code: string;
  readonly status: number;

  constructor(code: string, message: string, status = 400) {
    super(message);
    this.name = "StorageRefusal";
    this.code = code;
    this.status = status;
  }
}
