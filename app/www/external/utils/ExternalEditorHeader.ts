/**
 * Builds the bar with the choice between overwriting and saving as new, the name field and the two
 * buttons, and keeps what the user chose in one state object. Changes of the choice go through a
 * single setter that updates the state and then redraws the controls from it, while typing writes
 * the name straight into the state. The caller gets that same object, not a copy, so it reads the
 * current values when its save callback runs. Until the caller announces an existing resource,
 * only saving as new is possible.
 */
export interface HeaderState {
  name: string;
  isOverwritingExistingResource: boolean;
}

export interface ExternalEditorHeader {
  readonly state: Readonly<HeaderState>;
  /**
   * The content comes from a resource that exists: offers to overwrite it, and starts with that unless the resource is also
   * used elsewhere.
   */
  setOverwriteExistingResource(options?: { isShared?: boolean }): void;
}

/** The bar above every external editor: what is saved, under which name, and whether at all. */
export function createExternalEditorHeader({
  parentElement,
  name,
  onSaveChanges,
  onCancelChanges,
}: {
  parentElement: HTMLElement;
  name: string;
  onSaveChanges: () => void;
  onCancelChanges: () => void;
}): ExternalEditorHeader {
  const state: HeaderState = { name, isOverwritingExistingResource: false };
  // Null as long as there is nothing to overwrite; this also keeps the choice disabled.
  let existingResourceName: string | null = null;

  const choice = document.createElement('select');
  choice.ariaLabel = 'Save as';
  choice.innerHTML = '<option value="overwrite">Overwrite</option><option value="new">New</option>';
  const field = document.createElement('input');
  field.ariaLabel = 'Name';
  field.spellcheck = false;
  const target = document.createElement('div');
  target.append(choice, field);

  const actions = document.createElement('div');
  actions.append(createButton('Cancel', onCancelChanges), createButton('Save', onSaveChanges, 'primary'));
  parentElement.replaceChildren(target, actions);

  const show = (): void => {
    field.value = state.name;
    // An overwritten resource keeps its name, so the field can only be edited for a new one.
    field.disabled = state.isOverwritingExistingResource;
    choice.value = state.isOverwritingExistingResource ? 'overwrite' : 'new';
    choice.disabled = existingResourceName === null;
  };
  const setOverwriting = (isOverwriting: boolean): void => {
    state.isOverwritingExistingResource = isOverwriting;
    // Returning to "overwrite" discards a typed name. Switching to "new" leaves the name alone, so
    // the field then starts with the existing one.
    if (isOverwriting && existingResourceName !== null) state.name = existingResourceName;
    show();
  };
  choice.addEventListener('change', () => setOverwriting(choice.value === 'overwrite'));
  // No redraw is needed, as the field already shows what was typed.
  field.addEventListener('input', () => {
    state.name = field.value;
  });
  show();

  return {
    state,
    setOverwriteExistingResource: ({ isShared = false } = {}) => {
      // Has to be set before the setter runs, which restores the name from it and unlocks the
      // choice.
      existingResourceName = name;
      setOverwriting(!isShared);
      if (!isShared) return;
      const hint = document.createElement('span');
      hint.textContent = 'This is used elsewhere, too: "Overwrite" changes it everywhere.';
      target.append(hint);
    },
  };
}

function createButton(label: string, onClick: () => void, className = ''): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.textContent = label;
  button.className = className;
  button.addEventListener('click', onClick);
  return button;
}
