// Where everything stands in the airship's window.

// biome-ignore format: a place a line
export const airshipPlaces = {
  background: [0, 100, 800, 810],
  close:      [4, 106],
  notice:     [163, 470],
  used:       [100, 866],
  mapView:    [30, 120, 740, 460],
  ticket:     [87, 609, 628, 256],
  previous:   [32, 681, 86, 77],
  next:       [679, 681, 86, 77],
  takeOff:    [550, 783, 116, 34],
} as const;
