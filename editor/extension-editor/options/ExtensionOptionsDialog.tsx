/*
 * Hosts the options and the dependencies of an extension in one dialog with two tabs, and opens
 * the export dialog on request. The tabs write directly to the extension, so the dialog holds only
 * what concerns the display: the current tab, whether an icon is loading, and whether the export
 * is open. The loading flag comes up from the options tab and locks the ways to leave it until the
 * download ends.
 */
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ExportIcon } from '@ui/icons/icons';
import { Tabs } from '@ui/layout/Tabs';
import { useContext, useState } from 'react';
import { ExtensionDependenciesEditor } from './ExtensionDependenciesEditor';
import { ExtensionExportDialog } from './ExtensionExportDialog';
import { ExtensionOptionsEditor } from './ExtensionOptionsEditor';

/** Every change goes into the extension at once: there is nothing to apply or cancel. */
export function ExtensionOptionsDialog({ scope, onClose }: { scope: ExtensionScope; onClose(): void }) {
  // Without a writer there is no way to save a file, so the export button is left out.
  const { getEventsFunctionsExtensionWriter } = useContext(EventsFunctionsExtensionsContext);
  const [tab, setTab] = useState<'options' | 'dependencies'>('options');
  // While true, it blocks closing, dismissing, exporting and changing to the other tab. Each of
  // the first and last would unmount the icon field, which then drops its download.
  const [isLoading, setLoading] = useState(false);
  const [isExportDialogOpen, setExportDialogOpen] = useState(false);
  // Edits change the extension in place, so the scope prop stays the same object and gives React
  // no reason to render. The hook is called for that alone; its result isn't used.
  useEditRevision(['extensions']);

  // The export dialog is a sibling of the options dialog, not its child, so closing it leaves the
  // options open on the same tab.
  return (
    <>
      <Dialog
        open
        title={t('{0} options', { 0: scope.eventsFunctionsExtension.getName() })}
        maxWidth="md"
        minHeight="lg"
        cannotBeDismissed={isLoading}
        onRequestClose={onClose}
        secondaryActions={[
          <HelpButton key="help" helpPagePath="/extensions/create" />,
          getEventsFunctionsExtensionWriter() && (
            <FlatButton
              key="export"
              label={t('Export extension')}
              leftIcon={<ExportIcon />}
              disabled={isLoading}
              onClick={() => setExportDialogOpen(true)}
            />
          ),
        ]}
        actions={[
          <DialogPrimaryButton
            key="close"
            primary
            keyboardFocused
            label={t('Close')}
            disabled={isLoading}
            onClick={onClose}
          />,
        ]}
        fixedContent={
          <Tabs
            value={tab}
            onChange={setTab}
            options={[
              { value: 'options', label: t('Options') },
              // The icon field has to stay, to report the end of its download.
              { value: 'dependencies', label: t('Dependencies'), disabled: isLoading },
            ]}
          />
        }
      >
        {tab === 'options' ? (
          <ExtensionOptionsEditor scope={scope} onLoadChange={setLoading} />
        ) : (
          <ExtensionDependenciesEditor scope={scope} />
        )}
      </Dialog>
      {isExportDialogOpen && (
        <ExtensionExportDialog scope={scope} onClose={() => setExportDialogOpen(false)} />
      )}
    </>
  );
}
