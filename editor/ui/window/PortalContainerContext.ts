import { createContext } from 'react';

/**
 * The element into which dialogs, menus, popovers and tooltips are placed: the body of a pop-out window for what is
 * shown there. Undefined means the body of the main page.
 */
export const PortalContainerContext = createContext<HTMLElement | null>(null);
