/** 0 creates an account, 1 sets a new password. */
export type PageType = 0 | 1;
