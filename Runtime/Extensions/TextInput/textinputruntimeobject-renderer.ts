/*
 * Shows text inputs in the game as real HTML elements placed over the canvas. Changes of the
 * object are written to the element by updateView, and typing goes back to the object through the
 * element's events. Position, visibility and opacity are handled apart from this, after each
 * drawing, for all living renderers, which register themselves in a shared set.
 */
import {
  focusField,
  type RuntimeScene,
  readColor,
  registerExtensionCallbacks,
  writeColor,
} from '@runtime/engine';
import { isOfInputMethod } from '@runtime/pages/inputMethods';
import { PixiObjectRenderer, registerObjectRenderer, type Surroundings } from '@runtime/pixi';
import { Container, Matrix } from 'pixi.js';
import { getPaddings } from './internal/content';
import type { TextInputRenderer, TextInputRuntimeObject } from './textinputruntimeobject';

/**
 * Turns '255;0;0' with an opacity of 51 into 'rgba(255,0,0,0.2)'.
 */
const toCssColor = (color: string, opacity = 255): string =>
  `rgba(${writeColor(readColor(color)).replaceAll(';', ',')},${opacity / 255})`;

/**
 * Filled by the constructor and emptied by destroy. A renderer left in it would be visited after
 * each drawing for good.
 */
const renderers = new Set<TextInputElementRenderer>();

/**
 * Lays an element of the page over the canvas, so that selection, input methods and virtual keyboards work. The empty
 * view only tells where it belongs.
 */
class TextInputElementRenderer
  extends PixiObjectRenderer<TextInputRuntimeObject, Container>
  implements TextInputRenderer
{
  private element: HTMLInputElement | HTMLTextAreaElement | null = null;
  /**
   * Reused for each drawing, so that no new matrix is needed per frame.
   */
  private readonly transform = new Matrix();

  constructor(object: TextInputRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Container());
    renderers.add(this);
  }
  private get canvas(): HTMLCanvasElement {
    return this.surroundings.gameRenderer.renderer.canvas;
  }

  private makeElement(tag: 'input' | 'textarea'): HTMLInputElement | HTMLTextAreaElement {
    const element = document.createElement(tag);
    element.style.cssText =
      'display:none;position:absolute;left:0;top:0;margin:0;box-sizing:border-box;transform-origin:0 0;border-radius:0;outline:none;resize:none;user-select:text';
    // In the editor, a click selects the instance.
    // The first letter decides whether lines begin on the left or on the right.
    element.dir = 'auto';
    element.inert = this.object.getGame().options.isInGameEdition ?? false;
    // The object then has the same text as the element, so the next updateView leaves the value
    // and the caret alone.
    element.oninput = () => this.object.setText(element.value);
    // In a text area, Enter starts a new line. An Enter that belongs to an input method, for
    // example to confirm a word, doesn't submit either.
    element.onkeydown = (event) => {
      if (event.key === 'Enter' && tag === 'input' && !isOfInputMethod(event)) this.object.submit();
    };
    this.element?.remove();
    this.canvas.parentElement?.append(element);
    return element;
  }

  protected updateView(): void {
    const { object } = this;
    const { content } = object;
    const tag = content.inputType === 'text area' ? 'textarea' : 'input';
    // Input and textarea are different elements, so a change between them needs a new one. The
    // first update has none yet and makes it here.
    if (this.element?.localName !== tag) this.element = this.makeElement(tag);
    const { element } = this;

    if (tag === 'input')
      element.setAttribute('type', content.inputType === 'telephone number' ? 'tel' : content.inputType);
    // Setting the value moves the caret, and drops a number that is only half typed.
    if (element.value !== object.getText()) element.value = object.getText();
    element.placeholder = content.placeholder;
    element.readOnly = content.readOnly;
    element.disabled = content.disabled;
    element.spellcheck = content.spellCheck;
    // The content may hold a text: '12.7' becomes 12, while '' gives 0 and other words give NaN.
    // Neither is above 0, so the limit is removed.
    const maxLength = Math.floor(Number(content.maxLength));
    if (maxLength > 0) element.setAttribute('maxlength', String(maxLength));
    else element.removeAttribute('maxlength');

    const padding = getPaddings(content, object.getWidth(), object.getHeight());
    Object.assign(element.style, {
      width: `${object.getWidth()}px`,
      height: `${object.getHeight()}px`,
      padding: `${padding.y}px ${padding.x}px`,
      fontFamily: object.getGame().resources.fonts.getFontFamily(content.fontResourceName),
      fontSize: `${content.fontSize}px`,
      textAlign: content.textAlign,
      color: toCssColor(content.textColor),
      background: toCssColor(content.fillColor, content.fillOpacity),
      border: `${content.borderWidth}px solid ${toCssColor(content.borderColor, content.borderOpacity)}`,
    });
    // With the pivot in the middle, the view's local origin is the top left corner of the field,
    // which matches the element's transform origin of 0 0.
    this.view.pivot.set(object.getWidth() / 2, object.getHeight() / 2);
  }

  /** The camera, the window, the layers and the scene change without telling the object. */
  followView(shownScene: RuntimeScene): void {
    const { view, element, canvas } = this;
    if (!element) return;
    // Elements don't disappear with their scene or layer as drawn objects do, so the scene and the
    // visibility of all ancestors are checked here.
    let isVisible = this.object.getScene() === shownScene;
    for (let ancestor: Container | null = view; ancestor; ancestor = ancestor.parent)
      isVisible &&= ancestor.visible;
    const game = this.object.getGame();
    // Scales from the game's resolution to the size of the canvas on the page. If 800 game pixels
    // are shown 1600 wide, a field at x = 100 goes to 200 and doubles in width.
    const { a, b, c, d, tx, ty } = view
      .getGlobalTransform(this.transform, false)
      .scale(
        canvas.clientWidth / game.getResolutionWidth(),
        canvas.clientHeight / game.getResolutionHeight(),
      );
    element.style.display = isVisible ? 'block' : 'none';
    element.style.transform = `matrix(${a},${b},${c},${d},${tx},${ty})`;
    element.style.opacity = String(view.getGlobalAlpha(false));
  }

  focus(): void {
    // It may have been created or shown in this very frame.
    this.update();
    // A browser doesn't focus an element whose display is none, so it has to be shown before
    // focusField.
    this.followView(this.object.getScene());
    if (this.element) focusField(this.element);
  }
  isFocused(): boolean {
    return this.element !== null && document.activeElement === this.element;
  }
  /**
   * The element is not part of the Pixi tree, so destroying the view wouldn't take it off the
   * page.
   */
  override destroy(): void {
    renderers.delete(this);
    this.element?.remove();
    super.destroy();
  }
}

registerObjectRenderer<TextInputRuntimeObject>(
  'TextInput::TextInputObject',
  (...made) => new TextInputElementRenderer(...made),
);
registerExtensionCallbacks('TextInput', {
  // Runs after drawing, when the camera and layers have their places for this frame. Fields of
  // other scenes are visited too, and hidden by that.
  onAfterDraw(scene) {
    for (const renderer of renderers) renderer.followView(scene);
  },
});
