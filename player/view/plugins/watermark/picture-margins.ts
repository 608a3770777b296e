interface Size {
  width: number;
  height: number;
}

/** What is left beside and above a picture that fits whole into a layer, in the layer's pixels. */
export function pictureMargins(layer: Size, picture: Size): { x: number; y: number } {
  if (picture.width / picture.height > layer.width / layer.height)
    return { x: 0, y: (layer.height - (picture.height / picture.width) * layer.width) / 2 };
  return { x: (layer.width - (picture.width / picture.height) * layer.height) / 2, y: 0 };
}
