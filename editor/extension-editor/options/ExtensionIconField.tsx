/*
 * Shows the address of an icon and lets the user replace it from a store of SVG resources. A
 * choice in the store is only remembered until the user confirms it; then the chooser closes, the
 * icon is downloaded, and both the address and the downloaded data go to the owner through the two
 * setters. The owner hears of the start and end of the download through onLoadChange, and has to
 * keep the field mounted in between for the icon to be stored.
 */
import { CompactPropertiesEditorRowField } from '@editor/properties/compact/CompactPropertiesEditorRowField';
import { msg, t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { showErrorBox } from '@foundation/messageBoxes';
import { hasService } from '@foundation/services/serviceUrls';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactTextField } from '@ui/compactFields/CompactTextField';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ImageIcon } from '@ui/icons/icons';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Suspense, useEffect, useId, useRef, useState } from 'react';
import { downloadIcon } from './downloadIcon';

/**
 * The import runs only once the component is needed, so the store's code isn't loaded with the
 * field. The Suspense around it shows a placeholder meanwhile.
 */
const ResourceStore = loadLater(
  async () => (await import('@editor/stores/resources/ResourceStore')).ResourceStore,
);

interface ExtensionIconFieldProps {
  /**
   * A getter, called in each render, so the field shows the current address without keeping a
   * copy.
   */
  getPreviewIconUrl(): string;
  setPreviewIconUrl(url: string): void;
  /**
   * Takes the downloaded data, while setPreviewIconUrl takes the address it came from. They are
   * called one after the other and count as two writes.
   */
  setIconUrl(dataUrl: string): void;
  onLoadChange?(isLoading: boolean): void;
  placeholder?: string;
  disabled?: boolean;
}

/** The icon of an extension, a behavior or an object. It can only be changed while the online services are on. */
export function ExtensionIconField(props: ExtensionIconFieldProps) {
  const id = useId();
  // Has three states: null is closed, { url: null } is open with nothing chosen, which disables
  // the confirm button, and { url } is open with a choice.
  const [chooser, setChooser] = useState<{ url: string | null } | null>(null);
  const isShown = useRef(true);
  useEffect(() => {
    // Set again here, not only as the initial value: React's strict mode runs the cleanup and then
    // the effect once more on mount, which would otherwise leave it false and discard each
    // download.
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  const applyIcon = async (url: string) => {
    setChooser(null);
    props.onLoadChange?.(true);
    try {
      const dataUrl = await downloadIcon(url);
      // Once the field is gone, the result is dropped: neither setter is called and no error box
      // opens.
      if (!isShown.current) return;
      props.setPreviewIconUrl(url);
      props.setIconUrl(dataUrl);
    } catch (rawError) {
      console.error('Unable to import the icon.', rawError);
      if (!isShown.current) return;
      showErrorBox({
        message: t('Unable to download the icon.'),
        rawError,
        errorId: 'icon-download-error',
      });
    }
    // Reached after success and after a reported error, but not after the early returns above.
    props.onLoadChange?.(false);
  };

  return (
    <>
      <CompactPropertiesEditorRowField
        label={t('Icon URL')}
        field={
          <div style={{ display: 'flex', alignItems: 'center', gap: 4, flex: 1, minWidth: 0 }}>
            <CompactTextField
              id={id}
              value={props.getPreviewIconUrl()}
              placeholder={props.placeholder}
              onChange={() => {}}
              disabled
            />
            {hasService('asset') && (
              <IconButton
                size="small"
                tooltip={msg('Choose an icon')}
                disabled={props.disabled}
                onClick={() => setChooser({ url: null })}
              >
                <ImageIcon fontSize="small" />
              </IconButton>
            )}
          </div>
        }
      />
      {chooser && (
        <Dialog
          open
          title={t('Choose an icon')}
          fullHeight
          flexBody
          onRequestClose={() => setChooser(null)}
          actions={[
            <FlatButton key="cancel" label={t('Cancel')} onClick={() => setChooser(null)} />,
            <DialogPrimaryButton
              key="use"
              primary
              label={t('Use icon')}
              disabled={!chooser.url}
              onClick={() => chooser.url && void applyIcon(chooser.url)}
            />,
          ]}
        >
          <Suspense fallback={<LoadingPlaceholder />}>
            <ResourceStore resourceKind="svg" onSelect={(url) => setChooser({ url })} />
          </Suspense>
        </Dialog>
      )}
    </>
  );
}
