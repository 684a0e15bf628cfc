export { OldFilmFilter } from 'pixi-filters/old-film';
