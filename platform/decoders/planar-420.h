// The closed decoders put out 4:2:0 of 8 bits whatever the stream holds; libde265 puts out what it finds.
#pragma once
#include "libde265/de265.h"
#include <cstdint>
#include <vector>

struct Planar420 {
  const uint8_t* data[3];
  int stride[3];

  // Keeps the planes that it had to make until the next picture.
  void take(const de265_image* image) {
    const de265_chroma format = de265_get_chroma_format(image);
    for (int c = 0; c < 3; c++) {
      data[c] = de265_get_image_plane(image, c, &stride[c]);
      if (c == 0 || format != de265_chroma_mono) dropLowBits(image, c);
    }
    if (format == de265_chroma_420) return;
    const int width = (de265_get_image_width(image, 0) + 1) / 2, height = (de265_get_image_height(image, 0) + 1) / 2;
    for (int c = 1; c < 3; c++) {
      made[c - 1].assign(width * height, 128);
      if (format != de265_chroma_mono) shrink(image, c, width, height);
      data[c] = made[c - 1].data();
      stride[c] = width;
    }
  }

 private:
  std::vector<uint8_t> shallow[3], made[2];

  void dropLowBits(const de265_image* image, int c) {
    const int extra = de265_get_bits_per_pixel(image, c) - 8;
    if (extra <= 0) return;
    const int width = de265_get_image_width(image, c), height = de265_get_image_height(image, c);
    shallow[c].resize(width * height);
    for (int y = 0; y < height; y++) {
      const uint16_t* row = (const uint16_t*)(data[c] + y * stride[c]);
      for (int x = 0; x < width; x++) shallow[c][y * width + x] = row[x] >> extra;
    }
    data[c] = shallow[c].data();
    stride[c] = width;
  }

  void shrink(const de265_image* image, int c, int width, int height) {
    const int fullWidth = de265_get_image_width(image, c), fullHeight = de265_get_image_height(image, c);
    const int stepX = fullWidth > width ? 2 : 1;
    for (int y = 0; y < height; y++)
      for (int x = 0; x < width; x++) {
        const int left = x * stepX, right = left + stepX - 1 < fullWidth ? left + stepX - 1 : left;
        const uint8_t* top = data[c] + 2 * y * stride[c];
        const uint8_t* bottom = 2 * y + 1 < fullHeight ? top + stride[c] : top;
        made[c - 1][y * width + x] = (top[left] + top[right] + bottom[left] + bottom[right] + 2) / 4;
      }
  }
};
