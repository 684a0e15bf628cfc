import { t } from '@foundation/i18n';
import MuiLinearProgress from '@mui/material/LinearProgress';
import { useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

/** Changes its colour when everything is done. */
export function CompletionProgressBar({ value }: { value: number }) {
  const { linearProgress, paper } = useContext(UiThemeContext);
  const { complete, incomplete } = linearProgress.color;
  return (
    <MuiLinearProgress
      variant="determinate"
      value={value}
      aria-label={t('Completion')}
      style={{ flex: 1, height: 10, borderRadius: 5, backgroundColor: paper.backgroundColor.medium }}
      sx={{
        '& .MuiLinearProgress-bar': {
          borderRadius: '5px',
          backgroundColor: value === 100 ? complete : incomplete,
        },
      }}
    />
  );
}
