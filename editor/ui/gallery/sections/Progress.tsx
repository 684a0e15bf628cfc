/*
 * Shows the circular, inline and linear progress indicators side by side, with fixed values, so
 * that the section needs no state or timer.
 */
import { CircularProgress } from '../../status/CircularProgress';
import { CompletionProgressBar } from '../../status/CompletionProgressBar';
import { InlineLoader } from '../../status/InlineLoader';
import { LinearProgress } from '../../status/LinearProgress';
import { LoadingPlaceholder } from '../../status/LoadingPlaceholder';
import { Text } from '../../text/Text';
import { Example } from '../Example';

/**
 * `CircularProgress` appears both without a value and with one. The completion bar is shown at 60
 * and at 100, so that a bar under way can be compared with a full one.
 */
export const Progress = () => (
  <>
    <Example title="CircularProgress">
      <CircularProgress />
      <CircularProgress variant="determinate" value={70} size={30} />
      <InlineLoader isLoading>
        <Text displayInlineAsSpan>Exporting...</Text>
      </InlineLoader>
      <LoadingPlaceholder />
    </Example>
    <Example title="LinearProgress and CompletionProgressBar">
      <LinearProgress variant="determinate" value={40} />
      <LinearProgress variant="determinate" value={80} color="success" />
      <CompletionProgressBar value={60} />
      <CompletionProgressBar value={100} />
    </Example>
  </>
);
