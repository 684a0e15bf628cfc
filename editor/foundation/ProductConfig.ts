export const ProductConfig = { productName: 'Kelvaro' };
