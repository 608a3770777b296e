/**
 * The operations on one kind of message. Messages are plain value trees: wherever one is taken, a
 * plain record with the same fields does as well, also a frozen one.
 */
export interface MessageType<Message> {
  /**
   * A new message with the given fields. Absent fields read 0, false, "" or an empty list, absent
   * sub-messages undefined; `encode` leaves them out all the same.
   */
  create(fields?: Message): Message;
  /** null when every present field fits its declared kind, else the first that doesn't and why. */
  verify(message: object): string | null;
  /**
   * Call `finish` on the result for the bytes; with true they are given without a last copy, in a buffer
   * that is larger. Fields that the schema doesn't declare are dropped.
   */
  encode(message: Message): { finish(isShared?: boolean): Uint8Array<ArrayBuffer> };
  /**
   * A plain record in which absent fields, lists included, are absent: `scaleX ?? 100` works.
   * Throws on bytes that are no such message.
   */
  decode(bytes: Uint8Array): Message;
}
