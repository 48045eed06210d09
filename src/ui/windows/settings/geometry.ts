// Where things lie on the skins of the settings window and of the world map.

export const settingsPlaces = {
  window: [0, 0, 880, 742],
  plaque: [280, 2, 320, 64],
  close: [818, 14, 48, 48],
  navBed: [34, 84, 267, 624],
  nav: [66, 108, 203, 578],
  paper: [321, 84, 525, 624],
  page: [353, 92, 464, 606],
} as const;

export const worldMapPlaces = {
  window: [0, 0, 800, 500],
  view: [30, 20, 740, 460],
} as const;

export const worldMapSize = 1024;

/** Where the picture lies in the view. It pans in proportion, so that a place at an edge shows that edge. */
export const worldMapCorner = (x: number, y: number): readonly [left: number, top: number] => [
  Math.floor(((worldMapPlaces.view[2] - worldMapSize) * x) / worldMapSize),
  Math.floor(((worldMapPlaces.view[3] - worldMapSize) * y) / worldMapSize),
];
