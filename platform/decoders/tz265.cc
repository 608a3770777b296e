// Stands in for the closed tz265 decoder: its calls and its 80-byte picture record, over libde265.
#include "planar-420.h"

struct Config { int32_t threads, rest[11]; };
struct Out {
  int32_t valid; uint32_t data[3]; int16_t stride[4];
  int32_t width, height, codedWidth, codedHeight, lumaBits, chromaBits, chroma, profile, level, hasB, pts, pad, illegal, poc;
};
static_assert(sizeof(Out) == 80, "record layout");
struct Dec { de265_decoder_context* ctx; bool ended; Planar420 planes; };

extern "C" {
Dec* VQ265DecoderCreate(const Config* c) {
  Dec* d = new Dec{de265_new_decoder(), false, {}};
  if (c->threads > 1) de265_start_worker_threads(d->ctx, c->threads);
  return d;
}
int VQ265DecoderDestroy(Dec* d) { de265_free_decoder(d->ctx); delete d; return 0; }
int VQ265DecodeFrame(Dec* d, const uint8_t* bytes, int n, double pts) {
  de265_error e = de265_push_data(d->ctx, bytes, n, (de265_PTS)pts, nullptr);
  de265_push_end_of_NAL(d->ctx);
  d->ended = false;
  return e == DE265_OK ? 0 : -1;
}
int VQ265DecodeFlush(Dec* d, int fresh) {           // 1 after creation, 0 = drain
  if (!fresh && !d->ended) { de265_flush_data(d->ctx); d->ended = true; }
  return 0;
}
int VQ265DecoderGetDecodedFrame(Dec* d, Out* o) {
  for (int more = 1;;) {
    if (const de265_image* i = de265_get_next_picture(d->ctx)) {
      d->planes.take(i);
      for (int c = 0; c < 3; c++) { o->data[c] = (uint32_t)(uintptr_t)d->planes.data[c]; o->stride[c] = d->planes.stride[c]; }
      o->width = o->codedWidth = de265_get_image_width(i, 0);
      o->height = o->codedHeight = de265_get_image_height(i, 0);
      o->lumaBits = o->chromaBits = 8;
      o->chroma = de265_chroma_420;
      o->pts = (int32_t)de265_get_image_PTS(i);
      o->valid = 1;
      return 0;
    }
    if (!more || !de265_isOK(de265_decode(d->ctx, &more))) return -1;
  }
}
int VQ265DecoderReturnDecodedFrame(Dec*, Out*) { return 0; }
}
