import { ModalManager } from '@mui/material/Modal';
import type { Theme } from '@mui/material/styles';

/** Makes dialogs, menus and tooltips portal into the given element; without one, into the main page. */
export function openInContainer(theme: Theme, container: HTMLElement | null): Theme {
  if (!container) return theme;
  const inContainer = { defaultProps: { container } };
  const slotProps = { popper: { container } };
  const { components } = theme;
  return {
    ...theme,
    components: {
      ...components,
      MuiModal: { ...components?.MuiModal, ...inContainer },
      MuiPopover: { ...components?.MuiPopover, ...inContainer },
      MuiMenu: { ...components?.MuiMenu, ...inContainer },
      MuiDrawer: { ...components?.MuiDrawer, ...inContainer },
      MuiPopper: { ...components?.MuiPopper, ...inContainer },
      MuiTooltip: {
        ...components?.MuiTooltip,
        defaultProps: { ...components?.MuiTooltip?.defaultProps, slotProps },
      },
      MuiAutocomplete: { ...components?.MuiAutocomplete, defaultProps: { slotProps } },
    },
  };
}

/**
 * Only the top modal closes on Escape and keeps the focus. Material UI has one stack for all windows: a menu would
 * ignore Escape once another window has opened a dialog.
 */
ModalManager.prototype.isTopModal = function (modal) {
  const modals: (typeof modal)[] = this['modals'];
  const isElsewhere = ({ mount }: typeof modal) =>
    mount && modal.mount && mount.ownerDocument !== modal.mount.ownerDocument;
  return modals.findLast((other) => !isElsewhere(other)) === modal;
};
