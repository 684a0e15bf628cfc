import type { InitialInstance } from '@core/library';
import { Signal } from '@foundation/Signal';

interface SelectOptions {
  /** Toggles the instances instead of replacing the selection. */
  multiSelect: boolean;
  /** The layers whose instances may not be selected. */
  layersLocks?: ReadonlySet<string>;
  ignoreSeal?: boolean;
}

/** The selected instances of a scene editor, in the order in which they were selected. */
export class InstancesSelection {
  readonly changed = new Signal();
  #selected = new Set<InitialInstance>();
  #list: readonly InitialInstance[] = [];

  hasSelectedInstances(): boolean {
    return this.#list.length > 0;
  }

  /** The same array until the selection changes. */
  getSelectedInstances = (): readonly InitialInstance[] => this.#list;

  isInstanceSelected(instance: InitialInstance): boolean {
    return this.#selected.has(instance);
  }

  clearSelection(): void {
    this.#replace(new Set());
  }

  /** Without `multiSelect`, an instance that is already selected keeps the whole selection, to be dragged with it. */
  selectInstance({ instance, ...options }: SelectOptions & { instance: InitialInstance }): void {
    if (instance.isSealed() && !options.ignoreSeal) return;
    if (options.multiSelect || !this.#selected.has(instance))
      this.selectInstances({ instances: [instance], ...options });
  }

  selectInstances(options: SelectOptions & { instances: readonly InitialInstance[] }): void {
    const selected = new Set(options.multiSelect ? this.#selected : []);
    for (const instance of options.instances) {
      if (!options.ignoreSeal && instance.isSealed()) continue;
      if (!selected.delete(instance) && !options.layersLocks?.has(instance.layer)) selected.add(instance);
    }
    this.#replace(selected);
  }

  /** An instance dies when its container removes it. */
  cleanNonExistingInstances(): void {
    this.#replace(new Set(this.#list.filter(({ isAlive }) => isAlive)));
  }

  #replace(selected: Set<InitialInstance>): void {
    const list = [...selected];
    if (list.length === this.#list.length && list.every((each, index) => each === this.#list[index])) return;
    this.#selected = selected;
    this.#list = list;
    this.changed.emit();
  }
}
