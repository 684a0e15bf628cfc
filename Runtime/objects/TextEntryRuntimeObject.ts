import { splitCharacters } from '../drawing/characters';
import { RuntimeObject } from './RuntimeObject';

/** Records what the player types, without showing it. */
export class TextEntryRuntimeObject extends RuntimeObject {
  private text = '';
  private isActive = true;

  override getRendererType(): string {
    return '';
  }
  protected override update(): void {
    if (!this.isActive) return;
    for (const key of this.getGame().input.getTypedKeys()) {
      if (key === 'Backspace') this.text = splitCharacters(this.text).slice(0, -1).join('');
      else if ([...key].length === 1) this.text += key;
    }
  }

  getString(): string {
    return this.text;
  }
  setString(text: string): void {
    this.text = text;
  }
  isActivated(): boolean {
    return this.isActive;
  }
  activate(isActive: boolean): void {
    this.isActive = isActive;
  }
}
