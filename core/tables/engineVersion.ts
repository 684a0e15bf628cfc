/** The engine's version: what extensions and projects are checked against. Not the product's version. */
export const engineVersion = '5.6.287';
