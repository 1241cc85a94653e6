import type { ConceptMap } from './conceptMap';

/** A place on a map's canvas, in map points: those of the screen while the map isn't zoomed. */
export interface MapBox {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Where the concepts of a map stand, whatever its style. */
export interface MapPlaces {
  width: number;
  height: number;
  root: MapBox;
  /** One for each branch of the map, in its order. */
  branches: readonly {
    id: string;
    head: MapBox;
    /** Empty while the branch is folded. */
    children: readonly { id: string; box: MapBox }[];
    /** The badge that stands for the hidden children. */
    folded: { count: number; box: MapBox } | null;
  }[];
}

/** A concept map: the root above a row of columns, one for each branch. */
export interface MapLayout extends MapPlaces {
  /** The line from the root down to the rail. */
  stem: MapBox;
  /** The line that joins the columns; null with a single one. */
  rail: MapBox | null;
  branches: readonly (MapPlaces['branches'][number] & {
    /** The words on the line to the branch. */
    link: { cx: number; y: number; maxWidth: number };
    /** From the rail to the branch. */
    drop: MapBox;
    /** Down through the children. */
    spine: MapBox | null;
  })[];
}

export const MAP_METRICS = {
  pad: 13,
  top: 16,
  column: 112,
  gap: 14,
  rootWidth: 220,
  rootHeight: 52,
  stem: 29,
  drop: 49,
  headHeight: 42,
  firstChild: 24,
  childHeight: 60,
  childGap: 16,
  foldHeight: 26,
  line: 2,
  bottom: 24,
} as const;

const FOLD_WIDTH = 48;
/** The height of the words on a line, and the room that they leave to the next column's. */
const LINK_HEIGHT = 20;
const LINK_ROOM = 4;
/** Between a branch and the badge below it. */
const FOLD_DROP = 10;

const upright = (centre: number, y: number, height: number): MapBox => ({
  x: centre - MAP_METRICS.line / 2,
  y,
  width: MAP_METRICS.line,
  height,
});

const bottomOf = ({ y, height }: MapBox): number => y + height;

/** `folded` holds the branches whose children are hidden; the canvas is at least `leastWidth` wide. */
export function mapLayout(map: ConceptMap, folded: ReadonlySet<string>, leastWidth: number): MapLayout {
  const { pad, top, column, gap, rootWidth, rootHeight, stem, drop, headHeight, line } = MAP_METRICS;
  const { firstChild, childHeight, childGap, foldHeight, bottom } = MAP_METRICS;
  const span = map.branches.length * (column + gap) - gap;
  const width = Math.max(leastWidth, span + 2 * pad, rootWidth + 2 * pad);
  const centre = width / 2;
  const firstCentre = (width - span + column) / 2;
  const railY = top + rootHeight + stem;
  const headY = railY + drop;
  const headBottom = headY + headHeight;

  const branches = map.branches.map(({ id, children: nodes }, place) => {
    const middle = firstCentre + place * (column + gap);
    const isFolded = folded.has(id) && nodes.length > 0;
    const children = (isFolded ? [] : nodes).map((child, index) => ({
      id: child.id,
      box: {
        x: middle - column / 2,
        y: headBottom + firstChild + index * (childHeight + childGap),
        width: column,
        height: childHeight,
      },
    }));
    const last = children.at(-1);
    const badge = {
      x: middle - FOLD_WIDTH / 2,
      y: headBottom + FOLD_DROP,
      width: FOLD_WIDTH,
      height: foldHeight,
    };
    return {
      id,
      head: { x: middle - column / 2, y: headY, width: column, height: headHeight },
      link: { cx: middle, y: railY + (drop - LINK_HEIGHT) / 2, maxWidth: column + gap - LINK_ROOM },
      drop: upright(middle, railY, drop),
      spine: last ? upright(middle, headBottom, bottomOf(last.box) - headBottom) : null,
      children,
      folded: isFolded ? { count: nodes.length, box: badge } : null,
    };
  });

  const feet = branches.map(({ head, children, folded: fold }) =>
    bottomOf(children.at(-1)?.box ?? fold?.box ?? head),
  );
  return {
    width,
    height: Math.max(...feet) + bottom,
    root: { x: centre - rootWidth / 2, y: top, width: rootWidth, height: rootHeight },
    stem: upright(centre, top + rootHeight, stem),
    rail:
      branches.length > 1 ? { x: firstCentre, y: railY, width: span - column + line, height: line } : null,
    branches,
  };
}

/** What is framed while a concept is read aloud: its own box, or the badge that hides it. */
export function readMarkBox(map: ConceptMap, layout: MapPlaces, id: string): MapBox | null {
  if (id === map.root.id) return layout.root;
  for (const [place, branch] of map.branches.entries()) {
    const drawn = layout.branches[place];
    if (!drawn) return null;
    if (branch.id === id) return drawn.head;
    if (branch.children.some((child) => child.id === id)) {
      return drawn.children.find((child) => child.id === id)?.box ?? drawn.folded?.box ?? null;
    }
  }
  return null;
}
