import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { ArrowLeft } from 'lucide-react';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { FlatButton } from '../buttons/FlatButton';
import { outlineIcon } from '../icons/outlineIcon';
import { getAvoidSoftKeyboardStyle, useSoftKeyboardOffset } from '../keyboard/softKeyboard';

const BackIcon = outlineIcon(ArrowLeft);

/** A function is asked when the button is pressed. */
type Destination<Name> = Name | (() => Name) | null;

export interface EditorTransition<Name> {
  previousEditor?: Destination<Name>;
  nextEditor?: Destination<Name>;
  nextLabel?: ReactNode;
  nextIcon?: ReactNode;
}

export interface EditorNavigatorHandle<Name> {
  openEditor(name: Name): void;
}

interface EditorNavigatorProps<Name extends string> {
  ref?: Ref<EditorNavigatorHandle<NoInfer<Name>>>;
  editors: Record<Name, { renderEditor(): ReactNode; noSoftKeyboardAvoidance?: boolean }>;
  initialEditorName: NoInfer<Name>;
  transitions: Partial<Record<NoInfer<Name>, EditorTransition<NoInfer<Name>>>>;
  onEditorChanged?(name: Name): void;
}

const columnStyle = { display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0, minHeight: 0 } as const;

/** For small windows: shows one editor at a time, under the buttons that lead to the others. */
export function EditorNavigator<Name extends string>({
  ref,
  editors,
  initialEditorName,
  transitions,
  onEditorChanged,
}: EditorNavigatorProps<Name>) {
  const [name, setName] = useState<Name>(initialEditorName);
  const softKeyboardOffset = useSoftKeyboardOffset();
  const reportChange = useStableCallback(() => void onEditorChanged?.(name));
  useEffect(() => reportChange(), [name]);
  useImperativeHandle(ref, () => ({ openEditor: setName }), []);

  const { renderEditor, noSoftKeyboardAvoidance } = editors[name];
  const { previousEditor, nextEditor, nextLabel, nextIcon }: EditorTransition<Name> = transitions[name] ?? {};
  const goTo = (destination: Name | (() => Name)) =>
    setName(typeof destination === 'function' ? destination() : destination);
  return (
    <div style={columnStyle}>
      {transitions[name] && (
        <div
          style={{ display: 'flex', padding: 4, background: 'var(--theme-surface-toolbar-background-color)' }}
        >
          {previousEditor && (
            <FlatButton leftIcon={<BackIcon />} label={t('Back')} onClick={() => goTo(previousEditor)} />
          )}
          <span style={{ flex: 1 }} />
          {nextEditor && nextLabel && (
            <FlatButton leftIcon={nextIcon} label={nextLabel} onClick={() => goTo(nextEditor)} />
          )}
        </div>
      )}
      <div
        key={name}
        style={{
          ...columnStyle,
          ...(!noSoftKeyboardAvoidance && getAvoidSoftKeyboardStyle(softKeyboardOffset)),
        }}
      >
        {renderEditor()}
      </div>
    </div>
  );
}
