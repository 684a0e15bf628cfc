import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { Paper } from '@mui/material';
import { useTheme } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import { openProject } from '../openProject';

interface GateProps {
  id: string;
  role: 'dialog' | 'alertdialog';
  title: string;
  header?: ReactNode;
  children: ReactNode;
}

/**
 * Covers the editor, but not its dialogs. What is open can still be saved, and a question about unsaved work can always be
 * answered.
 */
export function Gate({ id, role, title, header, children }: GateProps) {
  const { zIndex } = useTheme();
  const save = useStoreValue(openProject, (project) => project.save);
  return (
    <div
      id={id}
      {...{ role, 'aria-modal': true, 'aria-label': title }}
      style={{
        position: 'fixed',
        inset: 0,
        zIndex: zIndex.modal - 1,
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'center',
        padding: 16,
        background: 'rgba(10, 10, 14, 0.8)',
        backdropFilter: 'blur(6px)',
      }}
    >
      <Paper style={{ width: 'min(440px, 100%)', maxHeight: '100%', overflowY: 'auto', padding: 24 }}>
        <div style={{ display: 'flex', flexDirection: 'column', alignItems: 'center', gap: 16 }}>
          {header}
          <Text size="block-title" align="center" noMargin>
            {title}
          </Text>
          {children}
          {save && <FlatButton label={t('Save the open project')} onClick={save} />}
        </div>
      </Paper>
    </div>
  );
}
