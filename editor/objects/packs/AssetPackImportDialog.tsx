/*
 * Walks the user through importing a pack in two clicks: a file is chosen as soon as the dialog
 * mounts, "Next" analyzes the ticked objects against the project, and "Import" carries out the
 * import. The state `pack` and then `analysis` go from null to a value, and which of them is set
 * decides both the panel that is shown and what the main button does. Reading, analyzing and
 * importing run inside `runStep`, whose `report` callback is handed down to them. Ticked items are
 * kept in sets of the very objects that the pack or the analysis holds, so they are matched by
 * reference and not by name.
 */
import type { Project } from '@core/library';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { toBulletList } from '@editor/project/lists/pasteNamedItems';
import type { AddedObjects } from '@editor/project/objects/insertObjects';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import { useExtensions } from '@editor/workbench/useExtensions';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { FolderIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useContext, useEffect, useState } from 'react';
import { CheckboxTree, getValuesInside, makeCheckboxTree } from './internal/CheckboxTree';
import { importSelectedAssets } from './internal/importAssets';
import type { ObjectFile } from './internal/packFormat';
import {
  type AssetImportAnalysis,
  type AssetPack,
  analyzeSelectedAssets,
  type ExtensionConflict,
  openAssetPack,
  type VariantRecord,
} from './internal/readPack';
import { useImportSteps } from './internal/useImportSteps';

interface AssetPackImportDialogProps {
  place: ObjectsPlace;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  onObjectsAdded(added: AddedObjects): void;
  onClose(): void;
}

/** What the user chose to replace in the project. */
interface Replacements {
  /**
   * Holds entries of the current analysis by reference. A new analysis makes other objects, so
   * both sets have to be refilled along with it.
   */
  extensions: ReadonlySet<ExtensionConflict>;
  variants: ReadonlySet<VariantRecord>;
}

/**
 * The leaves are the pack's own `ObjectFile` objects. The tree can therefore be rebuilt on each
 * render and its values still match those in `selected`.
 */
const makeObjectsTree = ({ objectFiles }: AssetPack) =>
  makeCheckboxTree(objectFiles, (file) => [...file.folderPathElements, file.objectName]);

/** Adds the objects of a pack to a scene, with their files, extensions and variants. */
export function AssetPackImportDialog({ place, onClose, ...props }: AssetPackImportDialogProps) {
  const { project } = place;
  const extensions = useContext(EventsFunctionsExtensionsContext);
  const { onWillInstallExtension, onExtensionInstalled } = useExtensions();
  const { onFetchNewlyAddedResources } = useResourceManagementProps();
  const { showAlert } = useAlertDialogs();
  const { runStep, progressDialog } = useImportSteps();
  // Null until a pack has been opened. Meanwhile the dialog shows the button that lets the user
  // choose one.
  const [pack, setPack] = useState<AssetPack | null>(null);
  const [selected, setSelected] = useState<ReadonlySet<ObjectFile>>(new Set());
  // Null during the choice of objects. Once it is set, the object tree gives way to the panel of
  // updates, and nothing here sets it back, so the selection is final from then on.
  const [analysis, setAnalysis] = useState<AssetImportAnalysis | null>(null);
  const [replaced, setReplaced] = useState<Replacements>({ extensions: new Set(), variants: new Set() });

  // Shared by the effect that runs on mount and by the "Choose a pack" button, which stays on
  // screen as long as no pack was opened.
  const choosePack = useStableCallback(() =>
    runStep(async (report) => {
      const opener = extensions.getEventsFunctionsExtensionOpener();
      const file = await opener?.chooseAssetPackFile();
      // With no opener, or when the user picks no file, there is nothing to show, so the whole
      // dialog closes.
      if (!opener || !file) return onClose();
      const opened = await openAssetPack(project, await opener.readAssetPackFile(file), report);
      setPack(opened);
      // Everything starts out ticked; the user takes away what isn't wanted.
      setSelected(new Set(opened.objectFiles));
      // The alert is not awaited, so this step can end while it is still open. The same list stays
      // visible as a notice in the dialog.
      if (opened.missingFiles.length > 0)
        void showAlert({
          title: msg('Some files are missing from this pack'),
          message: msg('The assets using these files will be imported without them:{files}', {
            files: toBulletList(opened.missingFiles),
          }),
        });
    }),
  );
  // The empty list of dependencies opens the file chooser once, on mount. `void` drops the
  // promise, since React would take a returned value for a cleanup function.
  useEffect(() => void choosePack(), []);

  // Handles both clicks of the main button: the first one has no analysis yet and returns after
  // making it, the second one imports.
  const goOn = () =>
    runStep(async (report) => {
      if (!pack) return onClose();
      if (!analysis) {
        // Goes through the tree and not through `selected`, because a set keeps the order of
        // insertion. If A and B are ticked and A is cleared and ticked again, the set holds B, A,
        // but the files still come as A, B, the order on screen.
        const files = getValuesInside(makeObjectsTree(pack)).filter((file) => selected.has(file));
        const found = await analyzeSelectedAssets(project, pack, files, report);
        setAnalysis(found);
        // Sets the first choice: an extension is ticked only if the pack brings an update, so one
        // that is present at the same version starts unticked. All variants in conflict start
        // ticked.
        return setReplaced({
          extensions: new Set(found.conflictedExtensions.filter(({ isUpdate }) => isUpdate)),
          variants: new Set(found.conflictedVariants),
        });
      }
      // Only the names of the chosen extensions are passed on, but whole records of the variants,
      // as their content is what gets written.
      const added = await importSelectedAssets(
        {
          place,
          accessor: props.projectScopedContainersAccessor,
          pack,
          analysis,
          replacedExtensionNames: Array.from(replaced.extensions, ({ name }) => name),
          replacedVariants: [...replaced.variants],
          extensions,
          onWillInstallExtension,
          onExtensionInstalled,
          onFetchNewlyAddedResources,
        },
        report,
      );
      // Reached only when the import succeeded. The dialog closes first, and then the caller
      // learns which objects were added.
      onClose();
      props.onObjectsAdded(added);
    });

  // The key of the main button changes with the analysis, so React mounts a new button for the
  // second step instead of relabeling the first.
  return (
    <Dialog
      open
      id="asset-pack-import-dialog"
      title={t('Import assets')}
      maxWidth="sm"
      fullHeight
      onRequestClose={onClose}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <DialogPrimaryButton
          key={analysis ? 'import' : 'check-assets'}
          primary
          keyboardFocused
          label={analysis ? t('Import') : t('Next')}
          onClick={goOn}
        />,
      ]}
    >
      <ColumnStack noMargin>
        <NoticeMessage kind="warning">
          {t("Assets import can't be undone. Make sure to backup your project beforehand.")}
        </NoticeMessage>
        {!!pack?.missingFiles.length && (
          <NoticeMessage kind="warning">
            <span style={{ whiteSpace: 'pre-line', overflowWrap: 'anywhere' }}>
              {t(
                'Some files are missing from this pack. The assets using them will be imported without these files:',
              )}
              {pack.missingFiles.map((name) => `\n- ${name}`).join('')}
            </span>
          </NoticeMessage>
        )}
        {analysis ? (
          <ExtensionAndVariantUpdatesPanel
            project={project}
            analysis={analysis}
            replaced={replaced}
            onChange={setReplaced}
          />
        ) : pack ? (
          <div>
            <Text size="block-title">{t('Assets')}</Text>
            <Text>
              {t('Choose the assets to import ({selectedObjectCount}/ {totalObjectCount} selected).', {
                selectedObjectCount: selected.size,
                totalObjectCount: pack.objectFiles.length,
              })}
            </Text>
            <CheckboxTree tree={makeObjectsTree(pack)} selected={selected} onChange={setSelected} />
          </div>
        ) : (
          <div style={{ alignSelf: 'center' }}>
            <RaisedButton primary icon={<FolderIcon />} label={t('Choose a pack')} onClick={choosePack} />
          </div>
        )}
      </ColumnStack>
      {progressDialog}
    </Dialog>
  );
}

interface UpdatesPanelProps {
  project: Project;
  analysis: AssetImportAnalysis;
  replaced: Replacements;
  onChange(replaced: Replacements): void;
}

/**
 * Keeps no state of its own: it shows `replaced` and passes each change up as a new object.
 */
function ExtensionAndVariantUpdatesPanel({ project, analysis, replaced, onChange }: UpdatesPanelProps) {
  const { conflictedExtensions, conflictedVariants } = analysis;
  // Groups the variants under the full name of their custom object. The type stands in when the
  // project lacks that object or when its full name is empty, so that a group has a label in
  // either case.
  const getVariantPath = ({ objectType, variant }: VariantRecord) => [
    project.findEventsBasedObject(objectType)?.getFullName() || objectType,
    variant.name,
  ];
  // Each tree changes one of the two sets and spreads the rest of `replaced`, so ticking a variant
  // keeps the choice of extensions. An empty list gives a tree without checkboxes below its
  // sentence.
  return (
    <div>
      <Text size="block-title">{t('Extension updates')}</Text>
      <Text>
        {conflictedExtensions.length === 0
          ? t('There is no extension to update.')
          : t('Some extensions already exist in the project. Please select the ones you want to replace.')}
      </Text>
      <CheckboxTree
        tree={makeCheckboxTree(conflictedExtensions, ({ label }) => [label])}
        selected={replaced.extensions}
        onChange={(extensions) => onChange({ ...replaced, extensions })}
      />
      <Text size="block-title">{t('Variant updates')}</Text>
      <Text>
        {conflictedVariants.length === 0
          ? t('There is no variant to update.')
          : t('Some variants already exist in the project. Please select the ones you want to replace.')}
      </Text>
      <CheckboxTree
        tree={makeCheckboxTree(conflictedVariants, getVariantPath)}
        selected={replaced.variants}
        onChange={(variants) => onChange({ ...replaced, variants })}
      />
    </div>
  );
}
