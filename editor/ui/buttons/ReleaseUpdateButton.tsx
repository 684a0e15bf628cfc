import { t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import Tooltip from '@mui/material/Tooltip';
import { useEffect, useState } from 'react';
import { tooltipEnterDelay } from '../constants';
import { TextButton } from './TextButton';

const channels = optionalRequire('channels');

interface Release {
  /** The version of a newer release. */
  version?: string;
  busy: boolean;
  percent: number;
}

/** Offers a newer release of the desktop application, when there is one. */
export function ReleaseUpdateButton({ id = 'kelvaro-update' }: { id?: string }) {
  const [release, setRelease] = useState<Release | null>(null);

  useEffect(() => {
    if (!channels) return;
    const stopListening = channels.on('kelvaro-release', setRelease);
    const check = () => channels.send('kelvaro-release-check');
    check();
    const stopHearingOfFocus = EditorWindow.onFocus(check);
    window.addEventListener('online', check);
    return () => {
      stopListening();
      stopHearingOfFocus();
      window.removeEventListener('online', check);
    };
  }, []);

  if (!release?.version) return null;
  const { version, busy, percent } = release;
  return (
    <Tooltip
      title={t('Update {productName} to {version}', { productName: ProductConfig.productName, version })}
      enterDelay={tooltipEnterDelay}
    >
      <span>
        <TextButton
          id={id}
          primary
          label={busy ? `${Math.round(percent)}%` : t('Update')}
          disabled={busy}
          onClick={() => channels?.send('kelvaro-release-install')}
        />
      </span>
    </Tooltip>
  );
}
