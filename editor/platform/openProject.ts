import { Store } from '@foundation/Store';

/** What the gates offer while they cover the editor. `save` is null when everything is saved. */
export const openProject = new Store<{ save: (() => void) | null }>({ save: null });
