/**
 * The mouse and keyboard behaviour of the dialogs. It is inlined into their pages as source text, so it can't reference
 * anything outside itself.
 */
export function runDialogPage(): void {
  const find = <Found extends HTMLElement>(selector: string): Found | null =>
    document.querySelector(selector);
  const entries = [...document.querySelectorAll<HTMLInputElement>('input[name=path]')];
  const nameField = find<HTMLInputElement>('input[type=text][name=name]');
  const pathField = find<HTMLInputElement>('input[name=go]');
  const mainButton = find('button.main');

  const focusEntry = (position: number): void => {
    // Clamping lets callers pass positions out of range: Home and End arrive as infinities, and -2
    // becomes 0. In an empty list the index is 0, which finds nothing.
    const entry = entries[Math.max(0, Math.min(entries.length - 1, position))];
    entry?.focus();
    // The click checks the radio button and fires "change", which fills in the name. A checkbox
    // only gets the focus, since a click would toggle it.
    if (entry?.type === 'radio') entry.click();
  };
  const open = (entry: HTMLInputElement): void => {
    const { link } = entry.dataset;
    if (link) location.href = link;
    else {
      entry.checked = true;
      mainButton?.click();
    }
  };

  for (const entry of entries)
    entry.addEventListener('change', () => {
      // Selecting a folder keeps the name typed so far.
      if (nameField && !entry.dataset['link']) nameField.value = entry.dataset['name'] ?? '';
    });
  document.addEventListener('dblclick', ({ target }) => {
    const entry = (target as Element).closest('li')?.querySelector('input');
    if (entry) open(entry);
  });

  /** Type-ahead: letters typed in quick succession are the start of a name. */
  let typed = '';
  let typedAt = 0;
  const findTyped = (letter: string, now: number): void => {
    // "s" and then "c" within 800 ms search for "sc"; after a longer pause the search starts again
    // with "c".
    typed = now - typedAt < 800 ? typed + letter : letter;
    typedAt = now;
    const begin = typed.toLowerCase();
    const found = entries.findIndex((entry) => entry.dataset['name']?.toLowerCase().startsWith(begin));
    if (found >= 0) focusEntry(found);
  };
  const typePath = (begin: string): void => {
    if (!pathField) return;
    pathField.hidden = false;
    find('nav')?.remove();
    // Without a beginning, the field keeps the current folder and selects it whole. With "/", the
    // caret ends up behind that character.
    if (begin) pathField.value = begin;
    pathField.focus();
    pathField.setSelectionRange(begin.length, pathField.value.length);
  };
  const steps: Record<string, number> = {
    ArrowDown: 1,
    ArrowUp: -1,
    PageDown: 10,
    PageUp: -10,
    Home: Number.NEGATIVE_INFINITY,
    End: Number.POSITIVE_INFINITY,
  };

  document.addEventListener('keydown', (event) => {
    const { key, target, timeStamp } = event;
    const isModified = event.ctrlKey || event.metaKey || event.altKey;
    const isTyping = target instanceof HTMLInputElement && target.type === 'text';
    const current = entries.indexOf(target as HTMLInputElement);
    const step = steps[key];

    // The order matters: the shortcuts with Ctrl or Alt come before the check that leaves other
    // modified keys to the browser.
    if (key === 'Escape') find('[data-cancel]')?.click();
    else if (event.ctrlKey && key.toLowerCase() === 'l') typePath('');
    else if (event.altKey && key === 'ArrowUp') find('[data-parent]')?.click();
    else if (isModified) return;
    else if (step && entries.length > 0 && (!isTyping || Math.abs(step) === 1)) focusEntry(current + step);
    else if (isTyping) return;
    else if (key === 'Backspace') find('[data-parent]')?.click();
    else if (key === 'Enter' && current >= 0) open(entries[current]!);
    else if ((key === 'ArrowLeft' || key === 'ArrowRight') && target instanceof HTMLButtonElement) {
      const next = key === 'ArrowLeft' ? target.previousElementSibling : target.nextElementSibling;
      (next as HTMLElement | null)?.focus();
    } else if (entries.length > 0 && (key === '/' || key === '~')) typePath(key);
    else if (key.length === 1 && key !== ' ') findTyped(key, timeStamp);
    else return;
    // Reached just for handled keys. Without it, a "/" would also be typed into the path field
    // that has just received the focus.
    event.preventDefault();
  });

  if (nameField) {
    nameField.focus();
    // For "scene.json" this selects "scene", so that typing replaces the name and keeps the
    // extension.
    nameField.setSelectionRange(0, nameField.value.replace(/\.[^.]*$/, '').length);
  } else {
    // The entry that the markup marks as checked gets the focus, or else the first one, unless the
    // page asks for another element with autofocus.
    const begin = entries.findIndex((entry) => entry.defaultChecked);
    if (!find('[autofocus]')) entries[Math.max(0, begin)]?.focus();
  }
}
