export { AdvancedBloomFilter } from 'pixi-filters/advanced-bloom';
