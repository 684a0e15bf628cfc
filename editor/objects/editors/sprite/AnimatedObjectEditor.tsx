/*
 * Lays out the animation list in a scrolling area, with a row of buttons fixed below it. All parts
 * work on the one editing object made here from the animation list, so the panel, the mask and
 * point dialogs and the external editor share its state. Objects that are children of another one
 * get neither the advanced options nor the button that adds animations.
 */
import type { SpriteAnimationList } from '@core/library';
import { t } from '@foundation/i18n';
import { FlatButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAutoScrollWhileDragging } from '@ui/dragAndDrop/useDragAutoScroll';
import { AddIcon } from '@ui/icons/icons';
import { RowStack } from '@ui/layout/RowStack';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ObjectEditorProps } from '../ObjectEditorProps';
import { addAnimation, getAllFrames } from './internal/frames';
import { SpriteAnimationsPanel } from './internal/SpriteAnimationsPanel';
import { SpriteMaskEditor } from './internal/shapes/SpriteMaskEditor';
import { SpritePointsEditor } from './internal/shapes/SpritePointsEditor';
import { useSpriteEditing } from './internal/useSpriteEditing';

/**
 * The animation list is passed apart from the editor props because sprites and custom objects keep
 * it in different places.
 */
interface AnimatedObjectEditorProps {
  editor: ObjectEditorProps;
  animations: SpriteAnimationList;
  /** Scrolls with the animations, above them. */
  children: ReactNode;
  /** Adds their button. */
  onOpenAdvancedOptions?(): void;
}

/** The animations of a sprite or of a custom object, with their collision masks and points. */
export function AnimatedObjectEditor({
  editor,
  animations,
  children,
  onOpenAdvancedOptions,
}: AnimatedObjectEditorProps) {
  const { isChildObject } = editor;
  const editing = useSpriteEditing(editor, animations);
  const { isMobile } = useWindowSize();
  // One state for both dialogs, so they can never be open together.
  const [dialog, setDialog] = useState<'masks' | 'points' | null>(null);
  const closeDialog = () => setDialog(null);
  const scrollArea = useRef<HTMLDivElement>(null);
  // The element is looked up through a function because the ref is still empty during the first
  // render.
  useAutoScrollWhileDragging(() => scrollArea.current);
  // Masks and points are edited on top of a frame, so without one the buttons are disabled. This
  // covers each button built from the lists below, the advanced options included.
  const hasNoFrame = getAllFrames(animations).length === 0;

  const masks = { label: t('Edit collision masks'), click: () => setDialog('masks') };
  // On mobile these go into the menu of a split button whose main action is the masks. On wider
  // windows they become buttons after it.
  const others = [{ label: t('Edit points'), click: () => setDialog('points') }];
  if (!isChildObject && onOpenAdvancedOptions)
    others.push({ label: t('Advanced options'), click: onOpenAdvancedOptions });

  const appendAnimation = () => {
    // The new row has to be in the DOM before scrollHeight is read. Without flushSync React could
    // render it later, and the area would scroll to the old bottom, leaving the new animation out
    // of sight.
    flushSync(() => editing.change(() => addAnimation(animations)));
    scrollArea.current?.scrollTo({ top: scrollArea.current.scrollHeight });
  };

  return (
    <>
      <div ref={scrollArea} style={{ flex: '1 1 auto', minHeight: 0, overflow: 'hidden auto' }}>
        {children}
        <SpriteAnimationsPanel editing={editing} />
      </div>
      <RowStack justifyContent="space-between">
        {isMobile ? (
          <FlatButtonWithSplitMenu
            label={masks.label}
            disabled={hasNoFrame}
            onClick={masks.click}
            buildMenuTemplate={() => others}
          />
        ) : (
          <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
            {[masks, ...others].map(({ label, click }) => (
              <FlatButton key={label} label={label} disabled={hasNoFrame} onClick={click} />
            ))}
          </div>
        )}
        {!isChildObject && (
          <RaisedButton primary icon={<AddIcon />} label={t('Add an animation')} onClick={appendAnimation} />
        )}
      </RowStack>
      {dialog === 'masks' && <SpriteMaskEditor editing={editing} onClose={closeDialog} />}
      {dialog === 'points' && <SpritePointsEditor editing={editing} onClose={closeDialog} />}
      {editing.externalEditorDialog}
    </>
  );
}
