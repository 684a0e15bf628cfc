import type { Point } from '@editor/geometry/Point';
import type { Dialogue, DialogueNode } from './Dialogue';

/*
 * Every part of a node has a fixed size, so that lines between nodes are known without measuring the page. The style
 * sheet uses the same numbers.
 */
export const nodeWidth = 260;
const titleHeight = 38;
const textHeight = 96;
const choiceHeight = 36;
const footerHeight = 38;

const heightOf = ({ choices }: DialogueNode): number =>
  titleHeight + textHeight + choices.length * choiceHeight + footerHeight;

/** Where the line of an answer starts. */
export const startOf = ({ x, y }: DialogueNode, choice: number): Point => ({
  x: x + nodeWidth,
  y: y + titleHeight + textHeight + (choice + 0.5) * choiceHeight,
});

/** Where lines to a node end. */
const endOf = ({ x, y }: DialogueNode): Point => ({ x, y: y + titleHeight / 2 });

/** The line of an answer, as an SVG path. */
export function linePath(start: Point, end: Point): string {
  const bend = Math.max(40, Math.abs(end.x - start.x) / 2);
  return `M${start.x},${start.y} C${start.x + bend},${start.y} ${end.x - bend},${end.y} ${end.x},${end.y}`;
}

export function linesOf({ nodes }: Dialogue): string[] {
  const byTitle = new Map(nodes.map((node) => [node.title, node]));
  return nodes.flatMap((node) =>
    node.choices.flatMap(({ next }, choice) => {
      const target = next === null ? undefined : byTitle.get(next);
      return target ? [linePath(startOf(node, choice), endOf(target))] : [];
    }),
  );
}

export const nodeAt = ({ nodes }: Dialogue, { x, y }: Point): DialogueNode | undefined =>
  nodes.findLast(
    (node) => x >= node.x && x <= node.x + nodeWidth && y >= node.y && y <= node.y + heightOf(node),
  );

export function boundsOf({ nodes }: Dialogue) {
  const left = Math.min(...nodes.map(({ x }) => x));
  const top = Math.min(...nodes.map(({ y }) => y));
  const right = Math.max(...nodes.map(({ x }) => x + nodeWidth));
  const bottom = Math.max(...nodes.map((node) => node.y + heightOf(node)));
  return { left, top, width: right - left, height: bottom - top };
}
