import { t } from '@foundation/i18n';
import Button, { type ButtonProps } from '@mui/material/Button';
import ButtonGroup, { type ButtonGroupProps } from '@mui/material/ButtonGroup';
import type { CSSProperties, MouseEventHandler, ReactNode } from 'react';
import { ExpandedIcon } from '../icons/icons';
import { ElementWithContextMenu } from '../menus/ElementWithContextMenu';
import type { MenuBuilder } from '../menus/MenuItemTemplate';
import { ButtonContent } from './ButtonContent';
import { useClickHandler } from './useClickHandler';

interface SplitMenuButtonProps {
  id?: string;
  buildMenuTemplate: MenuBuilder;
  onClick: MouseEventHandler<HTMLButtonElement>;
  label?: ReactNode;
  /** For a button without a label. */
  'aria-label'?: string;
  icon?: ReactNode;
  disabled?: boolean;
  fullWidth?: boolean;
  style?: CSSProperties;
}

interface SplitButtonsProps extends SplitMenuButtonProps {
  groupProps: Pick<ButtonGroupProps, 'variant' | 'color'>;
  arrowProps: Pick<ButtonProps, 'id' | 'style' | 'onClick'>;
}

/** Always replaced with the one that opens the menu. */
const refuseClick = (name: string) => () => {
  throw new Error(`This ${name} onClick should never be called`);
};

const SplitButtons = ({ groupProps, arrowProps, ...props }: SplitButtonsProps) => (
  <ButtonGroup
    disableElevation
    size="small"
    disabled={props.disabled}
    fullWidth={props.fullWidth}
    style={props.style}
    {...groupProps}
  >
    <Button
      id={props.id}
      aria-label={props['aria-label']}
      onClick={useClickHandler(props.onClick)}
      style={{ flex: 1 }}
    >
      <ButtonContent leftIcon={props.icon} label={props.label} />
    </Button>
    <ElementWithContextMenu
      passExtraProps
      buildMenuTemplate={props.buildMenuTemplate}
      element={
        <Button {...arrowProps} aria-label={t('More choices')} aria-haspopup="menu">
          <ExpandedIcon fontSize="small" />
        </Button>
      }
    />
  </ButtonGroup>
);

interface FlatButtonWithSplitMenuProps extends SplitMenuButtonProps {
  splitMenuButtonId?: string;
  primary?: boolean;
}

/** A button with an arrow that opens a menu of related choices. */
export const FlatButtonWithSplitMenu = ({
  splitMenuButtonId,
  primary,
  ...props
}: FlatButtonWithSplitMenuProps) => (
  <SplitButtons
    {...props}
    groupProps={{ variant: 'outlined', color: primary ? 'secondary' : 'inherit' }}
    arrowProps={{
      id: splitMenuButtonId,
      style: { minWidth: 30, maxWidth: 30, paddingLeft: 0, paddingRight: 0 },
      onClick: refuseClick('FlatButtonWithSplitMenu'),
    }}
  />
);

export const RaisedButtonWithSplitMenu = (props: SplitMenuButtonProps) => (
  <SplitButtons
    {...props}
    groupProps={{ variant: 'contained', color: 'primary' }}
    arrowProps={{
      style: { minWidth: 30, flexBasis: 0, paddingLeft: 0, paddingRight: 0 },
      onClick: refuseClick('RaisedButtonWithSplitMenu'),
    }}
  />
);
