import { concatBytes } from "#player/base";
import { BitWriter } from "./bit-writer.ts";

/** What no encoder here makes: pictures in two fields, and the rarer ways to count pictures. */
interface PcmFilm {
  /** pic_order_cnt_type. */
  orderType: 0 | 1 | 2;
  /** By how much the order counts of type 0 grow from one picture to the next; 2 if absent. */
  orderStep?: number;
  inFields: boolean;
  pictures: PcmPicture[];
}

/** In decode order. */
interface PcmPicture {
  /** The place among those that are shown, from the last IDR or reset. */
  shown: number;
  isIdr?: boolean;
  isReset?: boolean;
  /** No other picture refers to it. */
  isDisposable?: boolean;
}

const START_CODE = Uint8Array.of(0, 0, 0, 1);
const FIRST_GREY = 100;

/**
 * An H.264 stream of uncompressed pictures, 16 by 32 pixels. The grey of a picture is 100 plus its
 * place in decode order.
 */
export function makePcmFilm(film: PcmFilm): Uint8Array {
  const { orderType, orderStep = 2, inFields, pictures } = film;
  const sps = new BitWriter().u(8, 0x67, 77, 0, 30).ue(0, 0, orderType);
  if (orderType === 0)
    sps.ue(0); // Order counts of four bits
  // One picture in the cycle, which is shown 2 after the one before; a bottom field follows its top.
  else if (orderType === 1)
    sps
      .u(1, 0)
      .se(0, inFields ? 1 : 0)
      .ue(1)
      .se(2);
  sps.ue(4).u(1, 0).ue(0, 0).u(1, 0, 0, 1, 0, 0);
  const pps = new BitWriter().u(8, 0x68).ue(0, 0).u(1, 0, 0).ue(0, 0, 0).u(1, 0).u(2, 0);
  pps.se(0, 0, 0).u(1, 0, 0, 0);
  const units = [sps.toNal(), pps.toNal()];

  let frame = 0;
  pictures.forEach((picture, decoded) => {
    let { shown, isIdr = false, isReset = false, isDisposable = false } = picture;
    if (isIdr) frame = 0;
    for (const field of inFields ? [0, 1] : [undefined]) {
      const plainHead = isDisposable ? 0x01 : 0x61;
      const slice = new BitWriter()
        .u(8, isIdr ? 0x65 : plainHead)
        .ue(0, 7, 0)
        .u(4, frame % 16);
      if (field === undefined) slice.u(1, 0);
      else slice.u(1, 1, field);
      if (isIdr) slice.ue(decoded % 2);
      if (orderType === 0) slice.u(4, (orderStep * shown + (field ?? 0)) % 16);
      else if (orderType === 1) slice.se(2 * (shown - frame));
      if (isIdr) slice.u(1, 0, 0);
      else if (isReset) slice.u(1, 1).ue(5, 0);
      else if (!isDisposable) slice.u(1, 0);
      slice.se(0);
      for (let block = field === undefined ? 2 : 1; block > 0; block--) {
        slice
          .ue(25)
          .align()
          .u(8, ...new Array(384).fill(FIRST_GREY + decoded));
      }
      units.push(slice.toNal());
      if (isReset) {
        frame = 0;
        shown = 0;
      }
      isIdr = false;
      isReset = false;
    }
    if (!isDisposable) frame++;
  });
  return concatBytes(units.flatMap((unit) => [START_CODE, unit]));
}
