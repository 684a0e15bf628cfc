import type { Theme } from '@mui/material/styles';

/** Makes dialogs, menus and tooltips portal into the given element; without one, into the main page. */
export function openInContainer(theme: Theme, container: HTMLElement | null): Theme {
  if (!container) return theme;
  const inContainer = { defaultProps: { container } };
  const popperInContainer = { defaultProps: { slotProps: { popper: { container } } } };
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
      MuiTooltip: { ...components?.MuiTooltip, ...popperInContainer },
      MuiAutocomplete: { ...components?.MuiAutocomplete, ...popperInContainer },
    },
  };
}
