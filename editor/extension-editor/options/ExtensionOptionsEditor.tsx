/*
 * Lays out the form for the general properties of an extension: texts, icon, dimension, tags, help
 * page, category and authors. Each field reads its value from the extension during the render and
 * writes back through editExtension, mostly by way of the editing wrapper. Tags and authors are
 * lists inside the extension and are refilled in place rather than assigned. The category and
 * author fields depend on translated labels and an online service, while the stored values are
 * plain keys and ids.
 */
import type { VectorString } from '@core/library';
import { UsersAutocomplete } from '@editor/account/users/UsersAutocomplete';
import { type ExtensionScope, editExtension } from '@editor/extensions/edits/ExtensionScope';
import { CompactPropertiesEditorRowField } from '@editor/properties/compact/CompactPropertiesEditorRowField';
import { i18n, msg, t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { CompactTextAreaField } from '@ui/compactFields/CompactTextAreaField';
import { AutocompleteField } from '@ui/fields/AutocompleteField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ExtensionIconField } from './ExtensionIconField';
import { HelpPageUrlField } from './HelpPageUrlField';

/** By the value that is stored. */
const categories = {
  General: msg('General'),
  Ads: msg('Ads'),
  'Visual effect': msg('Visual effect'),
  Audio: msg('Audio'),
  Advanced: msg('Advanced'),
  Camera: msg('Camera'),
  Input: msg('Input'),
  'Game mechanic': msg('Game mechanic'),
  Movement: msg('Movement'),
  Network: msg('Network'),
  'Third-party': msg('Third-party'),
  'User interface': msg('User interface'),
};

/**
 * Refills the vector that the extension gave out, since no setter is used for these lists. The
 * texts must be a separate array: clear comes first, so anything that still read from the vector
 * would come out empty. Order and duplicates are kept, and an empty array leaves an empty list.
 */
function replaceTexts(vector: VectorString, texts: string[]): void {
  vector.clear();
  for (const text of texts) vector.push_back(text);
}

/**
 * Blank parts are dropped after trimming: " 2d, , physics," gives "2d" and "physics". Duplicates
 * stay, and a tag can't contain a comma, as it would be split the next time the row is edited.
 */
const splitTags = (text: string): string[] =>
  text
    .split(',')
    .map((tag) => tag.trim())
    .filter(Boolean);

interface ExtensionOptionsEditorProps {
  scope: ExtensionScope;
  /**
   * Passed on to the icon field, the only one here whose change takes time.
   */
  onLoadChange(isLoading: boolean): void;
}

export function ExtensionOptionsEditor({ scope, onLoadChange }: ExtensionOptionsEditorProps) {
  const extension = scope.eventsFunctionsExtension;
  // Turns a setter into a change handler: editing(write) returns a function that takes the new
  // value and calls write within editExtension. It makes no comparison, so a handler called with
  // the same value still counts as an edit. The comma in the type parameter keeps TSX from reading
  // it as an element.
  const editing =
    <Value,>(write: (value: Value) => void) =>
    (value: Value) =>
      editExtension(scope, () => write(value));
  // Leaving out write makes the row read-only, as for the name, which is shown but can't be
  // changed here.
  const renderTextRow = (label: string, value: string, write?: (text: string) => void) => (
    <CompactPropertiesEditorRowField
      label={label}
      field={
        <CompactSemiControlledTextField
          value={value}
          disabled={!write}
          onChange={editing((text) => write?.(text))}
        />
      }
    />
  );

  // The tags row makes a round trip: the stored "a" and "b" show as "a, b", and the typed text is
  // split again to replace the whole list. The category is stored by its key, such as "Audio",
  // while the suggestion shows the translated label, looked up during the render to follow the
  // language. "General" has an empty text in the suggestions, though its label and stored value
  // remain. Of the chosen users only the ids are kept, in the order given, and each change
  // replaces all of them.
  return (
    <ColumnStack noMargin>
      {renderTextRow(t('Name'), extension.getName())}
      <ExtensionIconField
        getPreviewIconUrl={() => extension.getPreviewIconUrl()}
        setPreviewIconUrl={editing((url) => extension.setPreviewIconUrl(url))}
        setIconUrl={editing((url) => extension.setIconUrl(url))}
        onLoadChange={onLoadChange}
      />
      {renderTextRow(t('Name displayed in editor'), extension.getFullName(), (name) =>
        extension.setFullName(name),
      )}
      <CompactTextAreaField
        label={t('Short description')}
        rows={2}
        value={extension.getShortDescription()}
        onChange={editing((text) => extension.setShortDescription(text))}
      />
      <CompactTextAreaField
        label={t('Description (markdown supported)')}
        placeholder={msg('Explain and give some examples of what can be achieved with this extension.')}
        rows={6}
        value={extension.getDescription()}
        onChange={editing((text) => extension.setDescription(text))}
      />
      {renderTextRow(t('Version'), extension.getVersion(), (version) => extension.setVersion(version))}
      <CompactPropertiesEditorRowField
        label={t('Dimension')}
        field={
          <CompactSelectField
            value={extension.getDimension()}
            onChange={editing((dimension) => extension.setDimension(dimension))}
          >
            <SelectOption value="" label={msg('Not applicable')} />
            {['2D', '3D', '2D/3D'].map((value) => (
              <SelectOption key={value} value={value} label={value} shouldNotTranslate />
            ))}
          </CompactSelectField>
        }
      />
      {renderTextRow(t('Tags (comma separated)'), extension.getTags().toJSArray().join(', '), (text) =>
        replaceTexts(extension.getTags(), splitTags(text)),
      )}
      <HelpPageUrlField
        helpPath={extension.getHelpPath()}
        onChangeHelpPath={editing((path) => extension.setHelpPath(path))}
      />
      <AutocompleteField
        floatingLabelText={t('Category (shown in the editor)')}
        fullWidth
        value={extension.getCategory()}
        // Leaving the field untouched is no edit.
        onChange={(category) =>
          category !== extension.getCategory() && editExtension(scope, () => extension.setCategory(category))
        }
        dataSource={Object.entries(categories).map(([value, label]) => ({
          value,
          translatableValue: label,
          text: value === 'General' ? '' : i18n._(label),
        }))}
      />
      {hasService('user') && (
        <UsersAutocomplete
          floatingLabelText={t('Authors')}
          helperText={t(
            'Select the usernames of the contributors to this extension. They will be displayed in the order selected. Do not see your name? Go to the Profile section and create an account!',
          )}
          userIds={extension.getAuthorIds().toJSArray()}
          onChange={editing((users) =>
            replaceTexts(
              extension.getAuthorIds(),
              users.map(({ userId }) => userId),
            ),
          )}
        />
      )}
    </ColumnStack>
  );
}
