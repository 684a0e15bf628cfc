/*
 * Shows the fields for controls, publication, owners, address, genres and visibility of a game.
 * The chosen values stay with the parent: fields read them from `details` and report only what
 * changed through `onChange`; just the text that filters the genres is kept here. `disabled` locks
 * everything, and the settings below the owners are also locked while the game isn't published.
 * `SlugFields` and `CategoriesField` get both conditions combined as their own `disabled`.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { UsersAutocomplete } from '@editor/account/users/UsersAutocomplete';
import { getGameCategoryLabel } from '@editor/games/gameInfo';
import { ChoiceField, FlagField } from '@editor/properties/valueFields';
import { Catalogue, useCatalogue } from '@editor/services/Catalogue';
import { gameApi } from '@editor/services/game';
import { msg, t } from '@foundation/i18n';
import { MultiAutocompleteField } from '@ui/fields/MultiAutocompleteField';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { Toggle } from '@ui/fields/Toggle';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { GameDetails } from './gameDetails';
import { cleanUpGameSlug } from './gameSlug';

/**
 * Made once for the module: created in the component, it would be a new catalogue at each render.
 */
const gameCategories = new Catalogue('game categories', 'game', () => gameApi('GET /game-category'));

interface GamesWebsiteFieldsProps {
  details: GameDetails;
  /**
   * Gets the changed fields alone, so the receiver has to merge them into the rest.
   */
  onChange(changes: Partial<GameDetails>): void;
  disabled: boolean;
  /** Only a game that was exported for the web can be. */
  canBePublished: boolean;
}

/** How a game is played, and shown on the games website. */
export function GamesWebsiteFields(props: GamesWebsiteFieldsProps) {
  const { details, onChange, disabled, canBePublished } = props;
  // Locks the settings below the owners on its own, whatever `canBePublished` says; the latter
  // only locks the toggle. If a game is marked as published but has no web export yet, its
  // settings can thus be prepared, as the notice says.
  const { isPublished } = details;
  return (
    <ColumnStack noMargin>
      <Text noMargin>{t('Select the controls that apply:')}</Text>
      <FlagField
        label={t('Keyboard')}
        disabled={disabled}
        value={details.playWithKeyboard}
        onChange={(playWithKeyboard) => onChange({ playWithKeyboard })}
      />
      <FlagField
        label={t('Gamepad')}
        disabled={disabled}
        value={details.playWithGamepad}
        onChange={(playWithGamepad) => onChange({ playWithGamepad })}
      />
      <FlagField
        label={t('Touch (mobile)')}
        disabled={disabled}
        value={details.playWithMobile}
        onChange={(playWithMobile) => onChange({ playWithMobile })}
      />
      {!canBePublished && (
        <NoticeMessage kind="info">
          {t(
            'You can configure the following properties and they will be applied as soon as you share your game with an export to the games website.',
          )}
        </NoticeMessage>
      )}
      <Toggle
        label={t('Publish game on the games website')}
        toggled={isPublished}
        disabled={disabled || !canBePublished}
        onToggle={(_event, toggled) => onChange({ isPublished: toggled })}
      />
      {isPublished && !details.discoverable && (
        <Text noMargin size="body-small" color="secondary">
          {t('Only people with the link find it, until you change its visibility below.')}
        </Text>
      )}
      <hr
        style={{
          width: '100%',
          margin: 0,
          border: 'none',
          borderTop: '1px solid var(--theme-dialog-separator-color)',
        }}
      />
      <Text size="block-title">{t('Publishing on the games website')}</Text>
      <UsersAutocomplete
        userIds={details.ownerIds}
        disabled={disabled}
        floatingLabelText={t('Owners')}
        helperText={t(
          'Select the usernames of the owners of this project to let them manage this game builds. Be aware that owners can revoke your ownership.',
        )}
        onChange={(users) => onChange({ ownerIds: users.map(({ userId }) => userId) })}
      />
      <SlugFields details={details} onChange={onChange} disabled={disabled || !isPublished} />
      <CategoriesField details={details} onChange={onChange} disabled={disabled || !isPublished} />
      <ChoiceField
        label={t('Visibility')}
        disabled={disabled || !isPublished}
        value={details.discoverable ? 'visible' : 'hidden'}
        choices={{ visible: msg('Visible in the search and your profile'), hidden: msg('Hidden') }}
        onChange={(visibility) => onChange({ discoverable: visibility === 'visible' })}
      />
      <Toggle
        label={t('Enable ads and revenue sharing on the game page')}
        toggled={details.displayAdsOnGamePage}
        disabled={disabled || !isPublished}
        onToggle={(_event, displayAdsOnGamePage) => onChange({ displayAdsOnGamePage })}
      />
      <Toggle
        label={t('Collect feedback from players')}
        toggled={details.acceptsGameComments}
        disabled={disabled || !isPublished}
        onToggle={(_event, acceptsGameComments) => onChange({ acceptsGameComments })}
      />
    </ColumnStack>
  );
}

/**
 * Here, `disabled` already includes that the game isn't published.
 */
type FieldsProps = Pick<GamesWebsiteFieldsProps, 'details' | 'onChange' | 'disabled'>;

/**
 * The two parts of the game's address that can be chosen: a user name and a name for the game. A
 * text equal to the current `gameSlug` isn't reported, so just visiting the field never runs
 * `cleanUpGameSlug` on an existing address. The limit of 30 characters applies to what is typed,
 * before the clean-up.
 */
function SlugFields({ details: { userSlug, gameSlug }, onChange, disabled }: FieldsProps) {
  // The current name of the user, which can differ from the `userSlug` that the game has. It is
  // undefined without a profile.
  const username = useAuthenticatedUser(({ profile }) => profile?.username);
  // Without either name, both fields are locked, the game name is shown empty and a notice tells
  // why.
  const canHaveSlug = !!userSlug && !!username;
  // With the username "ada" and the slug "ada-old", both are offered. If they are equal, the set
  // leaves one and the field is locked, as there is no choice. That also happens once "ada" is
  // picked: the list is made from the changed `userSlug`, so "ada-old" is gone from it. Missing
  // names are dropped, which the type doesn't show, hence the `!` below.
  const offeredNames = [...new Set([username, userSlug])].filter((name) => !!name);
  return (
    <ColumnStack noMargin>
      <ResponsiveRowStack noMargin>
        <SelectField
          fullWidth
          floatingLabelText={t('User name in the game URL')}
          value={userSlug}
          disabled={disabled || !canHaveSlug || userSlug === username}
          onChange={(_event, _index, name) => onChange({ userSlug: name })}
        >
          {offeredNames.map((name) => (
            <SelectOption key={name} value={name!} label={name!} shouldNotTranslate />
          ))}
        </SelectField>
        <SemiControlledTextField
          fullWidth
          floatingLabelText={t('Game name in the game URL')}
          value={canHaveSlug ? gameSlug : ''}
          maxLength={30}
          disabled={disabled || !canHaveSlug}
          // While typing, it would add dashes to short names.
          commitOnBlur
          onChange={(text) => text !== gameSlug && onChange({ gameSlug: cleanUpGameSlug(text) })}
        />
      </ResponsiveRowStack>
      {!canHaveSlug && (
        <NoticeMessage kind="info">{t('Usernames are required to choose a custom game URL.')}</NoticeMessage>
      )}
    </ColumnStack>
  );
}

/**
 * The help text of the field names this number in words of its own, so both must change together.
 */
const mostCategories = 3;

/**
 * Offers the genres of the catalogue. Those for admins are listed but can't be picked, while one
 * that the game already has is still shown among the chosen ones.
 */
function CategoriesField({ details, onChange, disabled }: FieldsProps) {
  // Until the catalogue is there, the list is empty, which locks the field and shows it as
  // loading.
  const categories = useCatalogue(gameCategories) ?? [];
  const [filter, setFilter] = useState('');
  // Serves the chosen genres as well as the offered ones. It needs only the name, so chosen genres
  // have their labels before the catalogue has arrived.
  const toOption = (name: string) => ({ value: name, text: getGameCategoryLabel(name) });
  return (
    <MultiAutocompleteField
      floatingLabelText={t('Genres')}
      hintText={msg('Select a genre')}
      helperText={t(
        "Select up to 3 genres for the game to be visible on the games website's categories pages!",
      )}
      value={details.categories.map(toOption)}
      dataSource={categories.map(({ name, type }) => ({
        ...toOption(name),
        disabled: type === 'admin-only',
      }))}
      optionsLimit={mostCategories}
      loading={categories.length === 0}
      disabled={disabled || categories.length === 0}
      inputValue={filter}
      onInputChange={setFilter}
      onChange={(options) => {
        // Otherwise, the text typed to find one genre would go on filtering the list for the next.
        setFilter('');
        // The options are the whole new selection, so they replace the old list, also when a genre
        // was removed.
        onChange({ categories: options.map(({ value }) => value) });
      }}
    />
  );
}
