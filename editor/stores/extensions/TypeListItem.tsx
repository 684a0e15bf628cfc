/*
 * Renders one row of a list of types: icon, name, chips, description and authors, with the parts
 * that a search matched highlighted. The row itself is the button that chooses the type. When
 * details can be shown, a second button is put beside it, and the two don't share their clicks.
 */
import { msg, t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { Chip } from '@ui/chips/Chip';
import { InfoIcon } from '@ui/icons/icons';
import { IconContainer } from '@ui/media/IconContainer';
import type { SearchMatch } from '@ui/search/fuzzySearch';
import { HighlightedText } from '@ui/text/HighlightedText';
import { Text } from '@ui/text/Text';

/**
 * The disabled rule has to stay last: it is as specific as the hover rule, so its transparent
 * background wins by order alone.
 */
const Row = styled(ButtonBase)(({ theme }) => ({
  display: 'flex',
  justifyContent: 'flex-start',
  gap: 12,
  width: '100%',
  padding: 8,
  borderRadius: 6,
  textAlign: 'left',
  '&:hover, &.Mui-focusVisible': { backgroundColor: theme.palette.action.hover },
  '&[aria-disabled="true"]': { opacity: 0.384, cursor: 'default', backgroundColor: 'transparent' },
}));

export interface TypeChip {
  /**
   * Also the React key of the chip, so two chips of one row can't have the same label.
   */
  label: string;
  tooltip?: string;
  isFilled?: boolean;
}

interface TypeListItemProps {
  /** "object", "behavior" or "effect". With the type, it makes the id that tutorials point at. */
  kind: string;
  type: string;
  fullName: string;
  description: string;
  iconUrl?: string;
  chips: TypeChip[];
  authors?: string;
  /**
   * Looked up by the name of the searched field, "fullName" or "shortDescription". Without any,
   * the texts are shown plain.
   */
  matches?: readonly SearchMatch[];
  isDisabled?: boolean;
  onChoose(): void;
  onShowDetails?(): void;
}

/** A type of object, behavior or effect that the user can add. */
export function TypeListItem({ kind, type, iconUrl, matches = [], isDisabled, ...props }: TypeListItemProps) {
  // The key is that of the search and not of the prop: the description is looked up as
  // "shortDescription". A field without a match gets an empty list, which highlights nothing.
  const highlight = (text: string, key: string) => (
    <HighlightedText
      text={text}
      matchesCoordinates={matches.find((match) => match.key === key)?.indices ?? []}
    />
  );
  // Each colon of the type becomes a dash, so the object "Kit::Lamp" gets the id
  // "object-item-Kit--Lamp". The arrow keys of the catalogue find rows by the start of this id and
  // skip those with aria-disabled. That attribute doesn't stop clicks or focus by itself, so the
  // handler and the tab stop are taken away too.
  const row = (
    <Row
      id={`${kind}-item-${type.replaceAll(':', '-')}`}
      aria-disabled={isDisabled}
      tabIndex={isDisabled ? -1 : 0}
      disableRipple={isDisabled}
      onClick={isDisabled ? undefined : props.onChoose}
    >
      {iconUrl && <IconContainer src={iconUrl} alt="" size={32} isFlat />}
      <span style={{ minWidth: 0 }}>
        <span style={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: 8 }}>
          <Text noMargin displayInlineAsSpan allowBrowserAutoTranslate={false}>
            {highlight(props.fullName, 'fullName')}
          </Text>
          {props.chips.map(({ label, tooltip, isFilled }) => (
            <span key={label} title={tooltip}>
              <Chip
                size="small"
                label={label}
                variant={isFilled ? 'filled' : 'outlined'}
                color={isFilled ? 'primary' : 'secondary'}
              />
            </span>
          ))}
        </span>
        <Text noMargin size="body2" color="secondary" displayInlineAsSpan allowBrowserAutoTranslate={false}>
          {highlight(props.description, 'shortDescription')}
        </Text>
        {props.authors && (
          <Text
            noMargin
            size="body-small"
            color="secondary"
            allowBrowserAutoTranslate={false}
            style={{ display: 'block' }}
          >
            {t('by')} {props.authors}
          </Text>
        )}
      </span>
    </Row>
  );
  // The details button is a sibling of the row because HTML doesn't allow a button within a
  // button. It keeps working when the row is disabled.
  if (!props.onShowDetails) return row;
  return (
    <div style={{ display: 'flex', alignItems: 'center' }}>
      {row}
      <IconButton size="small" tooltip={msg('Details')} onClick={props.onShowDetails}>
        <InfoIcon />
      </IconButton>
    </div>
  );
}
