/*
 * Draws two editable tables, one of library dependencies and one of extra source files, straight
 * from the lists that the extension holds. Nothing is copied into React state: each cell reads its
 * value during the render, and each handler passes a write to change, which runs it through
 * editExtension. The small render functions build the cells and buttons that both tables share.
 * Because rows remember their position in the list, they have to be rendered again after a write
 * before the next one can be relied on.
 */
import { type ExtensionScope, editExtension } from '@editor/extensions/edits/ExtensionScope';
import { CompactResourceSelectorWithThumbnail } from '@editor/pickers/resources/CompactResourceSelectorWithThumbnail';
import { mapVector } from '@editor/project/mapFor';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { msg, t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { SelectOption } from '@ui/fields/SelectOption';
import { AddIcon, DeleteIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Row } from '@ui/layout/Row';
import { Table } from '@ui/lists/Table';
import { Text } from '@ui/text/Text';

/** The libraries and script files that games need along with the extension. */
export function ExtensionDependenciesEditor({ scope }: { scope: ExtensionScope }) {
  const { project, eventsFunctionsExtension: extension } = scope;
  // The one way by which this component writes to the extension, so that each change is made
  // within editExtension. Call a setter outside it and the edit goes unreported. The result is
  // dropped, so handlers can't tell from it how the edit went.
  const change = (write: () => unknown) => void editExtension(scope, write);
  // Reads the names when it is called, not when the component renders. It compares exact text, so
  // "Lib" and "lib" count as two names.
  const isNameTaken = (name: string) =>
    mapVector(extension.getAllDependencies(), (dependency) => dependency.getName()).includes(name);

  // The order of the checks matters. Text equal to the current value stops first, so leaving a
  // field untouched is no edit and canWrite isn't asked. Without that, leaving the name "a" as it
  // is would find "a" in the list and warn about the dependency's own name. Fields without a rule
  // of their own use the default, which accepts any text, even empty.
  const renderText = (
    value: string,
    write: (text: string) => unknown,
    canWrite = (_text: string) => true,
  ) => (
    <CompactSemiControlledTextField
      commitOnBlur
      value={value}
      onChange={(text) => text !== value && canWrite(text) && change(() => write(text))}
    />
  );
  // Removal happens at once, without a question to the user.
  const renderDeleteButton = (remove: () => void) => (
    <IconButton size="small" tooltip={msg('Delete')} onClick={() => change(remove)}>
      <DeleteIcon fontSize="small" />
    </IconButton>
  );
  const renderAddButton = (add: () => unknown) => (
    <Row noMargin justifyContent="flex-end">
      <RaisedButton primary icon={<AddIcon />} label={t('Add')} onClick={() => change(add)} />
    </Row>
  );
  // Returning false makes renderText skip the write, so the stored name stays. With dependencies
  // "a" and "b", renaming "b" to "a" warns and leaves "b", while "c" is written.
  const checkName = (name: string) => {
    if (!isNameTaken(name)) return true;
    showWarningBox(t('This name is already in use! Please use a unique name.'), { delayToNextTick: true });
    return false;
  };

  // The index is the position at the time of the render. After position 0 of three rows is
  // removed, the former row 2 is at position 1, so a delete button from the earlier render would
  // point at the wrong entry. Only the name has to be unique; export name and version are written
  // as typed.
  const dependencyRows = mapVector(extension.getAllDependencies(), (dependency, index) => [
    renderText(dependency.getName(), (name) => dependency.setName(name), checkName),
    renderText(dependency.getExportName(), (name) => dependency.setExportName(name)),
    renderText(dependency.getVersion(), (version) => dependency.setVersion(version)),
    <CompactSelectField
      key="type"
      aria-label={t('Dependency type')}
      value={dependency.getDependencyType()}
      onChange={(type) => change(() => dependency.setDependencyType(type))}
    >
      <SelectOption value="npm" label="NPM" shouldNotTranslate />
      <SelectOption value="cordova" label="Cordova" shouldNotTranslate />
    </CompactSelectField>,
    renderDeleteButton(() => extension.removeDependencyAt(index)),
  ]);
  // Source files have no uniqueness rule: the same resource can be chosen in several rows. Removal
  // is by position here too, with the same need for fresh rows.
  const sourceFileRows = mapVector(extension.getAllSourceFiles(), (file, index) => [
    <CompactResourceSelectorWithThumbnail
      key="resource"
      project={project}
      resourceKind="javascript"
      resourceName={file.getResourceName()}
      onChange={(name) => change(() => file.setResourceName(name))}
    />,
    <CompactSelectField
      key="position"
      aria-label={t('Loading Position')}
      value={file.getIncludePosition()}
      onChange={(position) => change(() => file.setIncludePosition(position))}
    >
      <SelectOption value="first" label={msg('First (before other files)')} />
      <SelectOption value="last" label={msg('Last (after other files)')} />
    </CompactSelectField>,
    renderDeleteButton(() => extension.removeSourceFileAt(index)),
  ]);

  // The chain for a new dependency adds it to the list first and names it afterwards, so it is
  // already among the names that isNameTaken looks through. All of it runs in a single change,
  // which makes adding and filling in one edit. A source file is added without a resource or
  // position set here; the user picks both in its row.
  return (
    <ColumnStack noMargin>
      <Text size="block-title">{t('Dependencies')}</Text>
      <Table
        columns={[t('Name'), t('Export name'), t('Version'), t('Dependency type'), t('Action')]}
        rows={dependencyRows}
      />
      {renderAddButton(() =>
        extension
          .addDependency()
          .setName(generateUniqueName('New Dependency', isNameTaken))
          .setExportName('my-dependency')
          .setVersion('1.0.0')
          .setDependencyType('cordova'),
      )}
      <Text size="body-small" color="secondary">
        {t(
          'Dependencies allow to add additional libraries in the exported games. NPM dependencies will be included for Electron builds (Windows, macOS, Linux) and Cordova dependencies will be included for Cordova builds (Android, iOS). Note that this is intended for usage in JavaScript events only. If you are only using standard events, you should not worry about this.',
        )}
      </Text>
      <Text size="block-title">{t('Extra source files (experimental)')}</Text>
      <Table
        columns={[t('Source file'), t('Loading Position'), t('Action')]}
        columnWidths={['50%']}
        rows={sourceFileRows}
      />
      {renderAddButton(() => extension.addSourceFile())}
      <Text size="body-small" color="secondary">
        {t(
          "JavaScript files are imported as is (no compilation and not available in JavaScript code block autocompletions). Make sure your extension is used by the game (at least one action/condition used in a scene), otherwise the files won't be imported.",
        )}
      </Text>
    </ColumnStack>
  );
}
