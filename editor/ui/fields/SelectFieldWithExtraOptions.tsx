/*
 * Builds a Material UI select from option data instead of option elements. Options and extra
 * commands become rows of one menu, so a pick of either arrives in the same change handler, which
 * tells them apart by value: a reserved value runs its command, and another one goes to the
 * caller's onChange. The open state is kept here because a button inside a row has to close the
 * menu without picking that row.
 */
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import Divider from '@mui/material/Divider';
import ListSubheader from '@mui/material/ListSubheader';
import MenuItem from '@mui/material/MenuItem';
import MuiTextField from '@mui/material/TextField';
import { type ReactElement, type ReactNode, useImperativeHandle, useRef, useState } from 'react';
import { IconButton } from '../buttons/IconButton';
import { ExpandedIcon } from '../icons/icons';
import { isSubmitKey } from '../keyboard/keys';
import { textEllipsisStyle } from '../text/textEllipsisStyle';
import { getFieldHelperText } from './getFieldHelperText';
import type { SelectFieldProps } from './SelectField';
import { getTextFieldVariantProps } from './textFieldVariantProps';

export interface OptionAction {
  icon: ReactElement;
  tooltip: MessageDescriptor;
  onClick: () => void;
}

export interface RichSelectOption {
  value: string;
  label: string;
  adornment?: ReactNode;
  /** Options of one group must follow each other. */
  group?: string;
  action?: OptionAction;
}

/** A row after the options that runs a command and leaves the value alone. */
export interface ExtraOption {
  label: MessageDescriptor;
  onClick: () => void;
}

interface SelectFieldWithExtraOptionsProps
  extends Pick<
    SelectFieldProps,
    | 'id'
    | 'floatingLabelText'
    | 'translatableHintText'
    | 'helperMarkdownText'
    | 'errorText'
    | 'disabled'
    | 'fullWidth'
    | 'margin'
    | 'stopPropagationOnClick'
    | 'ref'
  > {
  value: string;
  onChange: (value: string) => void;
  options: readonly RichSelectOption[];
  groupLabels?: Partial<Record<string, MessageDescriptor>>;
  extraOptions?: readonly ExtraOption[];
}

/**
 * The leading NUL character keeps these values apart from option values of ordinary text. Rows are
 * created and recognized with the same function, so both sides must count the index in the same
 * extraOptions array.
 */
const getExtraOptionValue = (index: number) => `\0extra-option-${index}`;

/** Ignores the props with which the select turns each of its children into an option. */
const OptionsDivider = () => <Divider component="li" role="none" />;

const OptionLabel = ({ adornment, label }: RichSelectOption) => (
  <span style={{ display: 'flex', alignItems: 'center', gap: 8, flex: 1, minWidth: 0 }}>
    {adornment}
    <span style={textEllipsisStyle}>{label}</span>
  </span>
);

/** A select whose rows carry what a native one can't: pictures, group headings, buttons and commands. */
export function SelectFieldWithExtraOptions(props: SelectFieldWithExtraOptionsProps) {
  const { options, groupLabels, extraOptions = [] } = props;
  const [isOpen, setIsOpen] = useState(false);
  // For a select that is not native, Material UI fills this ref with an object that has a focus
  // method, not with the input element, so the type asks for nothing more.
  const select = useRef<{ focus(): void }>(null);
  useImperativeHandle(props.ref, () => ({ focus: () => select.current?.focus() }));
  // Undefined if no option has the value. The select then gets an empty string and shows the hint,
  // as Material UI warns about a value that none of its rows has.
  const chosen = options.find(({ value }) => value === props.value);
  const hint = i18n._(props.translatableHintText ?? msg('Choose an option'));

  const renderOption = (option: RichSelectOption, index: number) => {
    const { value, label, group, action } = option;
    // For the groups a, a, b the rows 0 and 2 start a group, and only row 2 gets a divider, as
    // nothing stands above row 0. Options without a group compare as undefined and so form a run
    // of their own.
    const startsGroup = index === 0 || group !== options[index - 1]?.group;
    const groupLabel = startsGroup && group ? groupLabels?.[group] : undefined;
    // An array and not a fragment, because Material UI's select clones its direct children to make
    // them options and accepts no fragment among them. The keys come from the value, which
    // therefore has to be unique among the options.
    return [
      startsGroup && index > 0 && <OptionsDivider key={`divider-${value}`} />,
      groupLabel && (
        <ListSubheader key={`group-${value}`} disableSticky style={{ lineHeight: '28px' }}>
          {i18n._(groupLabel)}
        </ListSubheader>
      ),
      <MenuItem key={value} value={value} title={label} dense>
        <OptionLabel {...option} />
        {action && (
          <IconButton
            size="small"
            tooltip={action.tooltip}
            onClick={(event) => {
              // Without this the click would go on to the row and pick its option as well. As the
              // row no longer sees the click, the menu has to be closed by hand.
              event.stopPropagation();
              setIsOpen(false);
              action.onClick();
            }}
          >
            {action.icon}
          </IconButton>
        )}
      </MenuItem>,
    ];
  };

  return (
    <MuiTextField
      {...getTextFieldVariantProps(props)}
      select
      id={props.id}
      inputRef={select}
      color="secondary"
      value={chosen?.value ?? ''}
      onChange={({ target: { value } }) => {
        // A command never reaches props.onChange, so the value stays and the field goes on showing
        // the chosen option.
        const extraOption = extraOptions.find((_, index) => getExtraOptionValue(index) === value);
        if (extraOption) extraOption.onClick();
        else props.onChange(value);
      }}
      label={props.floatingLabelText}
      error={Boolean(props.errorText)}
      helperText={getFieldHelperText(props.errorText, props.helperMarkdownText)}
      disabled={props.disabled}
      fullWidth={props.fullWidth}
      onClick={props.stopPropagationOnClick ? (event) => event.stopPropagation() : undefined}
      // Enter picks an option: an inline editor around the field must not take it as "apply".
      onKeyDown={(event) => {
        // React events bubble out of the menu's portal to this handler, so it sees the keys of the
        // open list, too. A prevented default is the sign that the select or a row has already
        // used the Enter.
        if (event.key === 'Enter' && event.defaultPrevented && !isSubmitKey(event)) event.stopPropagation();
      }}
      slotProps={{
        inputLabel: { shrink: true },
        select: {
          open: isOpen,
          onOpen: () => setIsOpen(true),
          onClose: () => setIsOpen(false),
          displayEmpty: true,
          IconComponent: ExpandedIcon,
          // Drawn from the option's data and not from its row, so the closed field has the picture
          // and the label but no action button. It runs for an empty value only thanks to
          // displayEmpty.
          renderValue: () => (chosen ? <OptionLabel {...chosen} /> : hint),
          SelectDisplayProps: { 'aria-label': props.floatingLabelText ? undefined : hint },
          MenuProps: {
            anchorOrigin: { vertical: 'bottom', horizontal: 'left' },
            transformOrigin: { vertical: 'top', horizontal: 'left' },
            slotProps: { paper: { style: { maxHeight: 420 } } },
          },
        },
      }}
    >
      {options.flatMap(renderOption)}
      {extraOptions.length > 0 && <OptionsDivider />}
      {extraOptions.map(({ label }, index) => (
        <MenuItem key={label.id} value={getExtraOptionValue(index)} dense>
          {i18n._(label)}
        </MenuItem>
      ))}
    </MuiTextField>
  );
}
