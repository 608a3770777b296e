interface Size {
  width: number;
  height: number;
}

/** What is left beside and above a picture that fits whole into a layer, in the layer's pixels. */
export function pictureMargins(layer: Size, picture: Size): { x: number; y: number } {
  if (picture.width / picture.height > layer.width / layer.height) {
    const height = (picture.height / picture.width) * layer.width;
    return { x: 0, y: (layer.height - height) / 2 };
  }
  const width = (picture.width / picture.height) * layer.height;
  return { x: (layer.width - width) / 2, y: 0 };
}
