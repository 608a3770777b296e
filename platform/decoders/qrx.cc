// For tests alone: decoders with the calls and records of the closed qrx and qrx30 libraries, over
// libde265. What they decode is HEVC.
#include "planar-420.h"
#include <cstdlib>
#include <cstring>
#include <malloc.h>

struct Dec { de265_decoder_context* ctx; bool ended; Planar420 planes; };

static Dec* create(int threads) {
  Dec* d = new Dec{de265_new_decoder(), false, {}};
  if (threads > 1) de265_start_worker_threads(d->ctx, threads);
  return d;
}
static const de265_image* next(Dec* d) {
  for (int more = 1;;) {
    if (const de265_image* i = de265_get_next_picture(d->ctx)) { d->planes.take(i); return i; }
    if (!more || !de265_isOK(de265_decode(d->ctx, &more))) return nullptr;
  }
}
static void push(Dec* d, const void* bytes, int n, int64_t pts) {
  de265_push_data(d->ctx, bytes, n, pts, nullptr);
  de265_push_end_of_NAL(d->ctx);
  d->ended = false;
}
static void flush(Dec* d) {
  if (!d->ended) de265_flush_data(d->ctx);
  d->ended = true;
}
template <typename T> static void put(void* record, int at, T value) { memcpy((char*)record + at, &value, sizeof value); }
template <typename T> static T get(const void* record, int at) { T value; memcpy(&value, (const char*)record + at, sizeof value); return value; }

extern "C" {
Dec* QRXDecoderCreate(const int32_t* config) { return create(config[0]); }
int QRXDecoderDestroy(Dec* d) { de265_free_decoder(d->ctx); delete d; return 0; }
int QRXDecodeFrame(Dec* d, const uint8_t* bytes, int n, double pts) { push(d, bytes, n, (int64_t)pts); return 0; }
int QRXDecodeFlush(Dec* d, int fresh) { if (!fresh) flush(d); return 0; }
int QRXDecoderGetDecodedFrame(Dec* d, char* out) {
  const de265_image* image = next(d);
  if (!image) return -1;
  // qrx5 and qrx6 bring a larger record, whose fields lie 4 and then 8 bytes further on.
  const int shift = malloc_usable_size(out) >= 65536 ? 4 : 0;
  put<int32_t>(out, 0, 1);
  for (int c = 0; c < 3; c++) {
    put<uint32_t>(out, 4 + shift + 4 * c, (uintptr_t)d->planes.data[c]);
    put<int16_t>(out, 16 + shift + 2 * c, d->planes.stride[c]);
  }
  const int32_t width = de265_get_image_width(image, 0), height = de265_get_image_height(image, 0);
  const int32_t fields[] = {width, height, width, height, 1, 1, 120, 1};
  memcpy(out + 24 + 2 * shift, fields, sizeof fields);
  put<int64_t>(out, 56 + 2 * shift, de265_get_image_PTS(image));
  return 0;
}
int QRXDecoderReturnDecodedFrame(Dec*, char*) { return 0; }
// Turns the luma of qrx6 pictures upside down in value, so that a test sees that it was called.
int QRXDecoderPostProcess(Dec*, char* out) {
  uint8_t* luma = (uint8_t*)(uintptr_t)get<uint32_t>(out, 8);
  const int size = get<int16_t>(out, 20) * get<int32_t>(out, 36);
  for (int i = 0; i < size; i++) luma[i] = 255 - luma[i];
  return 0;
}

Dec* qrx30dec_create(const int32_t* config) { return create(config[10]); }
int qrx30dec_destroy(Dec* d) { return QRXDecoderDestroy(d); }
void* qrx30dec_alloc_decode_memory(int, const char*) { return calloc(1, 64); }
void qrx30dec_free_decode_memory(void* block, int, const char*) { free(block); }
int qrx30dec_decode(Dec* d, const char* in, char* out) {
  const int length = get<int32_t>(in, 20);
  if (length > 0) push(d, (void*)(uintptr_t)get<uint32_t>(in, 16), length, get<int64_t>(in, 8));
  else flush(d);
  put<int32_t>(out, 104, 0);
  const de265_image* image = next(d);
  if (!image) return 0;
  put<int64_t>(out, 8, de265_get_image_PTS(image));
  for (int c = 0; c < 3; c++) {
    put<uint32_t>(out, 16 + 4 * c, (uintptr_t)d->planes.data[c]);
    put<int32_t>(out, 40 + 4 * c, (de265_get_image_width(image, 0) + !!c) >> !!c);
    put<int32_t>(out, 56 + 4 * c, (de265_get_image_height(image, 0) + !!c) >> !!c);
    put<int32_t>(out, 72 + 4 * c, d->planes.stride[c]);
  }
  put<int32_t>(out, 88, 1);
  put<int32_t>(out, 96, 8);
  put<int32_t>(out, 104, 1);
  return 0;
}
int qrx30dec_unref_frame(Dec*, char*) { return 0; }
int qrx30dec_export_params(Dec*, int32_t* holder) {
  const int32_t info[] = {1, 640, 360, 640, 360, 1, 1, 51, 8, 1, 1, 0, 4, 3, 1, 1, 1, 1};
  memcpy(holder + 1, info, sizeof info);
  return 0;
}
}
