// Where everything stands in the storage window.

// biome-ignore format: a place a line
export const storagePlaces = {
  background: [0, 0, 578, 1024],
  close:      [101, 1],
  notice:     [92, 295],
  loading:    [220, 270, 220, 40],
  firstCell:  [151, 79],
  pageBack:   [214, 509],
  pageNext:   [366, 509],
  pageNumber: [299, 517, 67, 40],
  sortBox:    [447, 512, 86, 26],
  sortBag:    [447, 606, 86, 26],
  bag:        [151, 639],
} as const;

/** A phone held sideways shows the box down to its pager, and the bag's part of the skin to the left of it. */
export const besidePlaces = {
  bagPart: [131, 604, 404, 356],
  moved: [-457, -512],
  /** Both together. */
  width: 904,
} as const;

export const keyPlaces = [315, 349, 383, 416, 450].map((x) => [x, 15, 64, 64] as const);
