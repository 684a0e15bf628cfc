/*
 * Lists the tasks of a plan as plain lines, with a character for the status; voided tasks stay in
 * the list.
 */
import type { AiOrchestratorPlan } from '@editor/services/generation';
import { Text } from '@ui/text/Text';

const marks = { pending: '○', in_progress: '◐', done: '●', voided: '–' };

export const PlanRow = ({ plan }: { plan: AiOrchestratorPlan }) => (
  <div style={{ padding: '0 8px' }}>
    {plan.tasks.map(({ id, title, status }) => (
      <Text key={id} noMargin>
        {marks[status]} {title}
      </Text>
    ))}
  </div>
);
