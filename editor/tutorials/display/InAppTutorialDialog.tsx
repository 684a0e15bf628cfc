/*
 * Shows the items of a dialog in order, each as Markdown text or as a picture. The dialog can't be
 * dismissed, so the way out is through the two callbacks of the parent, which holds all state.
 */
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { MarkdownText } from '@ui/text/MarkdownText';
import type { InAppTutorialDialogContent } from '../model/InAppTutorial';

interface InAppTutorialDialogProps {
  dialogContent: InAppTutorialDialogContent;
  /** Nothing comes after it. */
  isLastStep: boolean;
  /**
   * Runs from the main button as well as from the dialog's own apply action. On the last step it
   * is the sole callback offered, behind "Close", because the button for leaving is dropped there.
   */
  onGoOn(): void;
  onLeave(): void;
}

/** What a lesson says between its chapters, and at its end. */
export const InAppTutorialDialog = (props: InAppTutorialDialogProps) => (
  <Dialog
    open
    id="in-app-tutorial-dialog"
    maxWidth="sm"
    cannotBeDismissed
    onApply={props.onGoOn}
    actions={[
      !props.isLastStep && <FlatButton key="leave" label={t('Leave the tutorial')} onClick={props.onLeave} />,
      <RaisedButton
        key="go on"
        primary
        keyboardFocused
        label={props.isLastStep ? t('Close') : t('Start next chapter')}
        onClick={props.onGoOn}
      />,
    ]}
  >
    <ColumnStack noMargin>
      {props.dialogContent.content.map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the content of a dialog never changes
        <DialogItem key={index} {...item} />
      ))}
    </ColumnStack>
  </Dialog>
);

/**
 * Text wins over a picture: an item that has both shows just the text, and one that has neither
 * renders nothing.
 */
function DialogItem({
  messageDescriptor,
  messageByLocale,
  image,
}: InAppTutorialDialogContent['content'][number]) {
  if (messageDescriptor || messageByLocale) {
    // Texts by locale come before a descriptor. The two calls at the end are the same at run time;
    // the check only separates the types. The descriptor can't be missing there, since the
    // condition above needs one of the two and the other was just ruled out.
    const text = messageByLocale
      ? selectLocalizedText(i18n, messageByLocale)
      : typeof messageDescriptor === 'string'
        ? i18n._(messageDescriptor)
        : i18n._(messageDescriptor!);
    return <MarkdownText isStandaloneText source={text} />;
  }
  if (!image) return null;
  const picture = (
    <img
      src={image.imageSource}
      alt={t('End of tutorial dialog image')}
      style={{ maxWidth: 'min(350px, 100%)' }}
    />
  );
  // Taken into a constant so that the click handler below still knows it is set after the check.
  const { linkHref } = image;
  return (
    <div style={{ textAlign: 'center' }}>
      {linkHref ? (
        <button
          type="button"
          style={{ padding: 0, border: 0, background: 'none' }}
          onClick={() => EditorWindow.openExternalURL(linkHref)}
        >
          {picture}
        </button>
      ) : (
        picture
      )}
    </div>
  );
}
