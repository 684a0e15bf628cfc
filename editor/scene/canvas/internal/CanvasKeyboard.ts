import type { InitialInstance } from '@core/library';
import { getEditorKeyCallbacks } from '@editor/commands/actions';
import { subscribeToInterruptions } from '@editor/project/edits/edit';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import { isFocusOutsideEditorFrame } from '@ui/keyboard/isFocusOutsideEditorFrame';
import { sceneActions, sceneCommands } from '../../commands';
import type { SceneEditor } from '../../model/SceneEditor';
import { getUnlockedSelection } from '../../operations/editSelection';
import { cancelOrDeselect } from '../../operations/selection';
import type { CanvasPointer } from './CanvasPointer';

/** Debounces the moves by arrow keys: a key that is held down makes one step of the history. */
const moveDelay = 50;

/** The keys belong to the canvas while it has the focus or the pointer, unless the user is typing somewhere. */
export class CanvasKeyboard {
  readonly handler: EditorKeyboardHandler;
  readonly #moved = new Set<InitialInstance>();
  #moveTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly editor: SceneEditor,
    private readonly element: HTMLElement,
    private readonly pointer: CanvasPointer,
  ) {
    const callbacks = getEditorKeyCallbacks({ ...sceneCommands, ...sceneActions }, editor);
    const whenIdle =
      <Args extends unknown[]>(action?: (...args: Args) => void) =>
      (...args: Args) => {
        if (!pointer.gesture) action?.(...args);
      };
    this.handler = new EditorKeyboardHandler({
      isActive: () => this.#isActive(),
      shortcutCallbacks: {
        ...callbacks,
        // These would change what is being dragged.
        onMove: whenIdle((deltaX, deltaY) => this.#moveSelection(deltaX, deltaY)),
        onCut: whenIdle(callbacks.onCut),
        onPaste: whenIdle(callbacks.onPaste),
        onDuplicate: whenIdle(callbacks.onDuplicate),
        onDelete: whenIdle(callbacks.onDelete),
        onEscape: () => cancelOrDeselect(editor),
      },
    });
  }

  listen(signal: AbortSignal, onChanged: () => void): void {
    const { handler, pointer } = this;
    const onKey = (event: KeyboardEvent) => {
      const didMoveView = handler.shouldMoveView();
      if (event.type === 'keyup') handler.onKeyUp(event);
      else handler.onKeyDown(event);
      // Space must not press the button that has the focus, nor Alt take it to the window's menu.
      if ((event.code === 'Space' && handler.shouldMoveView()) || (event.key === 'Alt' && pointer.gesture))
        event.preventDefault();
      // A panel that has the focus must not act on the same key: Delete would also delete the object.
      if (event.defaultPrevented) event.stopPropagation();
      pointer.repeatDrag(event);
      // Most keys are typed elsewhere, or change what the canvas follows anyway.
      if (pointer.gesture || handler.shouldMoveView() !== didMoveView) onChanged();
    };
    const view = this.element.ownerDocument.defaultView;
    view?.addEventListener('keydown', onKey, { signal, capture: true });
    view?.addEventListener('keyup', onKey, { signal, capture: true });
    view?.addEventListener('blur', () => handler.resetModifiers(), { signal });
    signal.addEventListener(
      'abort',
      subscribeToInterruptions(() => void this.flushMoves()),
    );
  }

  #isActive(): boolean {
    const { ownerDocument } = this.element;
    const { activeElement } = ownerDocument;
    if (activeElement === this.element) return true;
    return (
      this.pointer.isOverCanvas &&
      !isFocusOutsideEditorFrame(ownerDocument) &&
      !activeElement?.matches('select')
    );
  }

  #moveSelection(deltaX: number, deltaY: number): void {
    const instances = getUnlockedSelection(this.editor);
    const move = () => {
      for (const instance of instances) {
        instance.setX(instance.x + deltaX);
        instance.setY(instance.y + deltaY);
        this.#moved.add(instance);
      }
    };
    this.editor.editInstances(move, { changed: instances, inProgress: true });
    clearTimeout(this.#moveTimer);
    this.#moveTimer = setTimeout(() => this.flushMoves(), moveDelay);
  }

  flushMoves(): void {
    clearTimeout(this.#moveTimer);
    const changed = [...this.#moved].filter((instance) => instance.isAlive);
    this.#moved.clear();
    if (changed.length > 0) this.editor.editInstances(undefined, { type: 'EDIT', changed });
  }
}
