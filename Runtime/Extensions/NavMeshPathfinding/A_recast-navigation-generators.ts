/** What pathfinding characters and enemies share. It works without the 3D renderer. */
import { registerSavedClasses } from '@runtime/engine';
import { NavWalker } from './internal/NavWalker';

export { getPlacementHash } from './internal/makePieces';
export { growGround, type KnownPieces, NavGeometry } from './internal/NavGeometry';
export { NavWorld } from './internal/NavWorld';
export { NavWalker };

registerSavedClasses({ NavWalker });
