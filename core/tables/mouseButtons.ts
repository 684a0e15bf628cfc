/** The buttons of a mouse as events name them, each at the number that the browser's events give it. */
export const mouseButtons = ['Left', 'Middle', 'Right', 'Back', 'Forward'] as const;
export type MouseButton = (typeof mouseButtons)[number];
