/*
 * Pans by keeping the scene point that was pressed under the pointer at every move.
 */
import type { SceneEditor } from '../../../model/SceneEditor';
import type { Gesture, Pointer } from './Gesture';

export const startPan = ({ view }: SceneEditor, start: Pointer): Gesture => ({
  cursor: 'grabbing',
  isImmediate: true,
  drag: ({ onCanvas }) => view.pin(start.inScene, onCanvas),
});
