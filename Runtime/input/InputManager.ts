import { type Key, keys } from '@core/tables/keys';
import { type MouseButton, mouseButtons } from '@core/tables/mouseButtons';

const keysByName = new Map(keys.map((key) => [key.name, key]));
const countByNumber = new Map<number, number>();
for (const { keyCode } of keys) countByNumber.set(keyCode, (countByNumber.get(keyCode) ?? 0) + 1);

/**
 * Two keys can have one key code (both Shift keys): only their location tells them apart. Letters follow the layout.
 */
const isSameKey = (key: Key, code: string, keyCode: number): boolean =>
  key.keyCode === keyCode && (countByNumber.get(keyCode) === 1 || key.code === code);

/** Each is an object of its own, from its start to its end. A later one can have its id. */
export interface Touch {
  readonly id: number;
  x: number;
  y: number;
}
/** The left mouse button counts as a touch too, of this number; those of fingers are higher. */
const mouseTouch = 1;

/** What the player holds down: the key codes by physical key, as well as mouse buttons and touches. */
export interface HeldInput {
  readonly keys: ReadonlyMap<string, number>;
  readonly buttons: ReadonlySet<number>;
  readonly touches: readonly Touch[];
}

/**
 * The player's input: keys, mouse and touches, in pixels of the game. The page (or a test) reports it; events query it.
 * What was pressed and released within one frame counts as pressed in it.
 */
export class InputManager {
  /** The key codes of the pressed keys, by physical key. */
  private readonly pressedKeys = new Map<string, number>();
  private readonly justPressedKeys = new Map<string, number>();
  private readonly releasedKeys = new Map<string, number>();
  /** Still held, but no longer counted as pressed. */
  private readonly spentKeys = new Set<string>();
  private lastPressedKey = '';
  private typedKeys: string[] = [];

  private readonly pressedButtons = new Set<number>();
  private readonly justPressedButtons = new Set<number>();
  private readonly releasedButtons = new Set<number>();
  private cursorX = 0;
  private cursorY = 0;
  private movementX = 0;
  private movementY = 0;
  private wheelDelta = 0;
  private isInside = true;

  private readonly touches = new Map<number, Touch>();
  private startedTouches: number[] = [];
  private endedTouches: number[] = [];
  /** Touches that ended in this frame can still be queried. */
  private readonly formerTouches = new Map<number, Touch>();
  private touchAsMouse: number | null = null;
  /** The cursor is where a finger has left the screen, or nowhere yet. */
  private isPointerGone = true;

  // --- Reported by the page

  onKeyPressed(keyCode: number, code = String(keyCode)): void {
    if (this.spentKeys.has(code)) return;
    if (!this.pressedKeys.has(code)) this.justPressedKeys.set(code, keyCode);
    this.pressedKeys.set(code, keyCode);
    this.lastPressedKey = keys.find((key) => isSameKey(key, code, keyCode))?.name ?? '';
  }
  /** What a key press types: a character, or the name of a key such as `Backspace`. */
  onKeyTyped(key: string): void {
    this.typedKeys.push(key);
  }
  onKeyReleased(keyCode: number, code = String(keyCode)): void {
    this.spentKeys.delete(code);
    if (this.pressedKeys.delete(code)) this.releasedKeys.set(code, keyCode);
  }
  releaseKeys(): void {
    for (const [code, keyCode] of [...this.pressedKeys]) this.onKeyReleased(keyCode, code);
    this.spentKeys.clear();
  }
  /** The window lost the focus, so key releases would be missed. */
  releaseAll(): void {
    this.releaseKeys();
    for (const button of [...this.pressedButtons]) this.onMouseButtonReleased(button);
    for (const touch of [...this.touches.keys()]) this.endTouch(touch);
    this.touchAsMouse = null;
  }

  /**
   * What has just been pressed is held no longer, as far as the game knows: it counts again once it is pressed again. Events
   * say so when it leads to another scene, or the key that opens a menu would close it at once.
   */
  endPresses(): void {
    for (const code of this.justPressedKeys.keys())
      if (this.pressedKeys.delete(code)) this.spentKeys.add(code);
    for (const button of this.justPressedButtons) this.pressedButtons.delete(button);
    for (const touch of this.startedTouches) this.touches.delete(touch);
  }

  /** Copies: what happens later doesn't change them. */
  getHeld(): HeldInput {
    const touches = [...this.touches.values()].map((touch) => ({ ...touch }));
    return { keys: new Map(this.pressedKeys), buttons: new Set(this.pressedButtons), touches };
  }
  /** What was held earlier, and isn't now, counts as released in this frame. */
  noteReleases({ keys, buttons, touches }: HeldInput): void {
    for (const [code, keyCode] of keys) if (!this.pressedKeys.has(code)) this.releasedKeys.set(code, keyCode);
    for (const button of buttons) if (!this.pressedButtons.has(button)) this.releasedButtons.add(button);
    for (const touch of touches) if (!this.getTouch(touch.id)) this.noteTouchEnd(touch);
  }

  /** As if nothing had been reported yet. */
  reset(): void {
    this.releaseAll();
    this.onFrameEnded();
    this.lastPressedKey = '';
    this.cursorX = 0;
    this.cursorY = 0;
    this.isPointerGone = true;
    this.isInside = true;
  }

  onMouseMove(x: number, y: number, movementX = 0, movementY = 0): void {
    this.cursorX = x;
    this.cursorY = y;
    this.isPointerGone = false;
    const touch = this.touches.get(mouseTouch);
    if (touch) Object.assign(touch, { x, y });
    this.movementX += movementX;
    this.movementY += movementY;
  }
  onMouseButtonPressed(button: number): void {
    this.pressedButtons.add(button);
    this.justPressedButtons.add(button);
    if (button === 0 && this.touchAsMouse === null) this.startTouch(mouseTouch, this.cursorX, this.cursorY);
  }
  onMouseButtonReleased(button: number): void {
    if (!this.pressedButtons.delete(button)) return;
    this.releasedButtons.add(button);
    if (button === 0) this.endTouch(mouseTouch);
  }
  onMouseWheel(delta: number): void {
    this.wheelDelta += delta;
  }
  onMouseLeave(): void {
    this.isInside = false;
  }
  onMouseEnter(): void {
    this.isInside = true;
  }

  /** `finger` is the browser's touch identifier, from 0. */
  onTouchStart(finger: number, x: number, y: number): void {
    const id = mouseTouch + 1 + finger;
    this.startTouch(id, x, y);
    if (this.touchAsMouse !== null) return;
    this.touchAsMouse = id;
    this.onMouseMove(x, y);
    this.onMouseButtonPressed(0);
  }
  onTouchMove(finger: number, x: number, y: number): void {
    const id = mouseTouch + 1 + finger;
    Object.assign(this.touches.get(id) ?? {}, { x, y });
    if (id === this.touchAsMouse) this.onMouseMove(x, y);
  }
  onTouchEnd(finger: number): void {
    const id = mouseTouch + 1 + finger;
    this.endTouch(id);
    if (id !== this.touchAsMouse) return;
    this.onMouseButtonReleased(0);
    this.touchAsMouse = null;
  }
  private startTouch(id: number, x: number, y: number): void {
    this.touches.set(id, { id, x, y });
    this.startedTouches.push(id);
  }
  private endTouch(id: number): void {
    if (id !== mouseTouch) this.isPointerGone = true;
    const touch = this.touches.get(id);
    if (!touch) return;
    this.touches.delete(id);
    this.noteTouchEnd(touch);
  }
  private noteTouchEnd(touch: Touch): void {
    this.formerTouches.set(touch.id, touch);
    this.endedTouches.push(touch.id);
  }

  /** Clears the per-frame state. */
  onFrameEnded(): void {
    const { justPressedKeys, releasedKeys, formerTouches, justPressedButtons, releasedButtons } = this;
    // Clearing allocates, even when there is nothing to clear.
    for (const news of [justPressedKeys, releasedKeys, formerTouches, justPressedButtons, releasedButtons])
      if (news.size > 0) news.clear();
    this.startedTouches = [];
    this.endedTouches = [];
    this.typedKeys = [];
    this.wheelDelta = 0;
    this.movementX = 0;
    this.movementY = 0;
  }

  // --- Keyboard, by the names of keys or their numbers

  isKeyPressed(key: string | number): boolean {
    return hasKey(this.pressedKeys, key) || hasKey(this.justPressedKeys, key);
  }
  isKeyJustPressed(key: string | number): boolean {
    return hasKey(this.justPressedKeys, key);
  }
  wasKeyReleased(key: string | number): boolean {
    return hasKey(this.releasedKeys, key);
  }
  isAnyKeyPressed(): boolean {
    return this.pressedKeys.size > 0 || this.justPressedKeys.size > 0;
  }
  wasAnyKeyReleased(): boolean {
    return this.releasedKeys.size > 0;
  }
  getLastPressedKey(): string {
    return this.lastPressedKey;
  }
  getTypedKeys(): readonly string[] {
    return this.typedKeys;
  }

  // --- Mouse, by the names of buttons or their numbers. A touch counts as the left button.

  isMouseButtonPressed(button: MouseButton | number): boolean {
    const number = getButtonNumber(button);
    // Whichever finger it is: with two thumbs on the screen, the first one can leave it first.
    const isTouched = number === 0 && this.touches.size > 0;
    return isTouched || this.pressedButtons.has(number) || this.justPressedButtons.has(number);
  }
  isMouseButtonJustPressed(button: MouseButton | number): boolean {
    const number = getButtonNumber(button);
    return this.justPressedButtons.has(number) || (number === 0 && this.startedTouches.length > 0);
  }
  wasMouseButtonReleased(button: MouseButton | number): boolean {
    const number = getButtonNumber(button);
    return this.releasedButtons.has(number) || (number === 0 && this.endedTouches.length > 0);
  }
  getCursorX(): number {
    return this.cursorX;
  }
  getCursorY(): number {
    return this.cursorY;
  }
  /** Where the player points: every finger, or else the mouse. A finger that has just left counts for this frame. */
  getPointedPlaces(): { x: number; y: number }[] {
    const touches = [...this.touches.values(), ...this.formerTouches.values()];
    // The cursor stays where the first finger was.
    if (touches.length > 0 || this.isPointerGone) return touches;
    return [{ x: this.cursorX, y: this.cursorY }];
  }
  /** How far the mouse itself moved in this frame, also while its cursor is locked. */
  getMouseMovementX(): number {
    return this.movementX;
  }
  getMouseMovementY(): number {
    return this.movementY;
  }
  /** Above 0 when the wheel was scrolled up. */
  getMouseWheelDelta(): number {
    return this.wheelDelta;
  }
  isCursorInside(): boolean {
    return this.isInside;
  }

  // --- Touches

  getTouchIds(): number[] {
    return [...this.touches.keys()];
  }
  getStartedTouchIds(): readonly number[] {
    return this.startedTouches;
  }
  getEndedTouchIds(): readonly number[] {
    return this.endedTouches;
  }
  /** The current one of that id, or one that ended in this frame. */
  getTouch(id: number): Touch | undefined {
    return this.touches.get(id) ?? this.formerTouches.get(id);
  }
  isTouching(touch: Touch): boolean {
    return this.touches.get(touch.id) === touch;
  }
  /** Also if it ended in this frame, and another one has its id by now. */
  wasTouching(touch: Touch): boolean {
    return this.isTouching(touch) || this.formerTouches.get(touch.id) === touch;
  }
}

function hasKey(pressed: ReadonlyMap<string, number>, key: string | number): boolean {
  if (pressed.size === 0) return false;
  if (typeof key === 'number') return [...pressed.values()].includes(key);
  // Words that players type are mostly in small letters.
  const named = keysByName.get(key) ?? keysByName.get(key.toUpperCase());
  if (!named) return false;
  for (const [code, keyCode] of pressed) if (isSameKey(named, code, keyCode)) return true;
  return false;
}

const getButtonNumber = (button: MouseButton | number): number =>
  typeof button === 'number' ? button : mouseButtons.indexOf(button);
