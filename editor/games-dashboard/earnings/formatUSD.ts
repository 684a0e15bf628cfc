/** Takes thousandths of a dollar. */
export const formatUSD = (milliUSDs: number): string => (milliUSDs / 1000).toFixed(2);
