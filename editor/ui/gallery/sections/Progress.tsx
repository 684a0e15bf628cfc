import { CircularProgress } from '../../CircularProgress';
import { CompletionProgressBar } from '../../CompletionProgressBar';
import { InlineLoader } from '../../InlineLoader';
import { LinearProgress } from '../../LinearProgress';
import { LoadingPlaceholder } from '../../LoadingPlaceholder';
import { Text } from '../../Text';
import { Example } from '../Example';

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
