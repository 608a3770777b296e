export enum ErrorCategory {
  /** The engine's file system. */
  FS_ERROR = "fs",
  DRAFT_ERROR = "draft",
  /** Decoding of pictures. */
  TVD_ERROR = "tvd",
  /** Decoding of sound. */
  TAD_ERROR = "tad",
  RENDER_ERROR = "render",
  NETWORK_ERROR = "network",
}

export enum ErrorCode {
  SUCCESS_ERROR_CODE = 0,
  TIMEOUT_ERROR_CODE = 1,
  CANCEL_ERROR_CODE = 2,
  DECODE_ERROR_CODE = 10,
  RENDER_PARSE_DRAFT_ERROR_CODE = 200,
  RENDER_GL_ERROR_CODE = 201,
  DRAFT_ADD_ASSET_ERROR_CODE = 500,
  DRAFT_INCONSISTENT_STATE_ERROR_CODE = 501,
  DRAFT_BUILDER_PARAMS_ERROR_CODE = 502,
  DRAFT_BUILDER_INTERNAL_ERROR_CODE = 503,
  FS_FILE_READ_ERROR_CODE = 1000,
  FS_FILE_WRITE_ERROR_CODE = 1001,
  NETWORK_REQUEST_COMMON_ERROR_CODE = 2000,
}

/** What every part of the kernel raises. The raiser fills category, code and sub-code. */
export class ErrorInfo extends Error {
  override name = "ErrorInfo";
  category?: ErrorCategory;
  code = ErrorCode.SUCCESS_ERROR_CODE;
  /** Status of the answer for a failed download, the graphics error for a failed frame. */
  subCode?: number;
}
