/** The base unit of the grid, in pixels: margins and spacers are made of it. */
export const gridMargin = 8;

const square = (size: number) => ({ display: 'inline-block', width: size, height: size, flexShrink: 0 });

export const Spacer = () => <span style={square(gridMargin)} />;
export const SmallSpacer = () => <span style={square(gridMargin / 2)} />;
export const LargeSpacer = () => <span style={square(gridMargin * 3)} />;
