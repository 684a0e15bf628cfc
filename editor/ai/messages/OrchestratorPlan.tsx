/*
 * Shows an AI plan as a chat bubble with a heading and one expandable row per task, joined by a
 * vertical line. Voided tasks are dropped first, so neither the heading nor the rows take them
 * into account. Calls are looked up by task id and handed to the task's row, which shows them in
 * place of the description once the task has begun. Each row keeps its own open state and opens
 * again when its task makes progress.
 */
import type { Project } from '@core/library';
import type { AiOrchestratorPlan } from '@editor/services/generation';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { ValidIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { type ReactNode, useState } from 'react';
import { ChatBubble } from './ChatBubble';
import type { FunctionCallItem } from './chatMessageItems';
import { FunctionCallRow } from './FunctionCallRow';
import { FunctionCallRowLayout } from './FunctionCallRowLayout';

type Task = AiOrchestratorPlan['tasks'][number];

const planIntroductionPhrases: MessageDescriptor[] = [
  msg("I've mapped out a plan — here's what I'll do:"),
  msg("Alright, here's my approach:"),
  msg("I've broken this into steps — let me walk you through it:"),
  msg("Here's how I'll tackle this:"),
  msg("Got it! I've put together a plan:"),
  msg('Let me lay out the steps:'),
  msg("I've thought this through — here's the plan:"),
];

/** A plan keeps its phrase while it is refreshed. */
function getHeading(tasks: readonly Task[], messageId: string): string {
  // One task that has left the pending state is enough to replace the introduction with the plain
  // heading.
  if (tasks.some(({ status }) => status !== 'pending')) return t('Implementation steps:');
  // The phrase is derived from the id instead of being random, so that rendering again gives the
  // same one. For the id "ab", the codes 97 and 98 add up to 195, and 195 % 7 is 6, which picks
  // the last of the seven phrases. Adding or moving phrases changes what existing messages show.
  const sum = Array.from(messageId, (character) => character.charCodeAt(0)).reduce((a, b) => a + b, 0);
  return i18n._(planIntroductionPhrases[sum % planIntroductionPhrases.length]!);
}

/**
 * The numbers follow the row layout: 3 px of padding and a 16 px mark centred in 20 px put the
 * mark between 5 and 21 px. The line starts at 22 and reaches 4 px into the next row, just short
 * of its mark. With a left of 7.5 and a width of 1, it runs through the middle of the mark, at 8.
 */
const Tasks = styled('div')({
  margin: '2px 0 6px',
  '& > div': { position: 'relative' },
  // Leads from the mark of a task to the next one.
  '& > div:not(:last-child)::before': {
    content: '""',
    position: 'absolute',
    top: 22,
    bottom: -4,
    left: 7.5,
    borderLeft: '1px solid var(--theme-text-disabled-color)',
  },
});

/**
 * The border is counted within the 12 px, and a margin of 2 on both sides makes 16, the size of
 * the icon for finished tasks. Marks therefore stay aligned when a task gets done.
 */
const circleStyle = {
  display: 'block',
  boxSizing: 'border-box',
  width: 12,
  height: 12,
  margin: 2,
  borderRadius: 6,
  border: '1.5px solid var(--theme-text-secondary-color)',
} as const;

function PlanTaskStatusIcon({ status }: Pick<Task, 'status'>) {
  if (status === 'done') return <ValidIcon titleAccess={t('Done')} style={{ fontSize: 16 }} />;
  const backgroundColor = status === 'in_progress' ? 'var(--theme-secondary-color)' : undefined;
  return (
    <span
      role="img"
      aria-label={status === 'in_progress' ? t('In progress') : t('To do')}
      style={{ ...circleStyle, backgroundColor }}
    />
  );
}

const activeStyle = { color: 'var(--theme-text-default-color)' };

interface OrchestratorPlanTaskRowProps {
  task: Task;
  functionCallItems: readonly FunctionCallItem[];
  project: Project | null;
}

function OrchestratorPlanTaskRow({ task, functionCallItems, project }: OrchestratorPlanTaskRowProps) {
  const { title, description, status } = task;
  // Calls of a task that is still pending are held back, and its description is shown instead.
  const showsCalls = functionCallItems.length > 0 && status !== 'pending';
  /** A task that gets on opens by itself, also after the user has closed it. */
  const progress = status === 'in_progress' && showsCalls ? functionCallItems.length : 0;
  const [isExpanded, setIsExpanded] = useState(progress > 0);
  const [lastProgress, setLastProgress] = useState(progress);
  // State is set while rendering, so React renders again at once, before the old state reaches the
  // screen. Storing the new progress first is what ends this: without it, the condition would stay
  // true and loop. If the user closes a task at 2 calls and a third arrives, 3 differs from 2 and
  // the task opens. When it is done, progress falls to 0 and the row stays as it is.
  if (progress !== lastProgress) {
    setLastProgress(progress);
    if (progress > 0) setIsExpanded(true);
  }
  // A task with neither calls to show nor a description gets no toggle.
  return (
    <FunctionCallRowLayout
      icon={<PlanTaskStatusIcon status={status} />}
      label={status === 'in_progress' ? <b style={activeStyle}>{title}</b> : title}
      isExpanded={isExpanded}
      onToggleExpanded={showsCalls || description ? () => setIsExpanded(!isExpanded) : null}
    >
      {showsCalls
        ? functionCallItems.map((item) => (
            <FunctionCallRow key={item.key} project={project} item={item} isRequestStopped={false} />
          ))
        : description}
    </FunctionCallRowLayout>
  );
}

interface OrchestratorPlanProps {
  plan: AiOrchestratorPlan;
  messageId: string;
  functionCallItemsByTaskId: ReadonlyMap<string, FunctionCallItem[]>;
  project: Project | null;
  /** What was said right after it, and the feedback buttons. */
  children: ReactNode;
}

/** What the AI means to do, step by step, and how far it is. */
export function OrchestratorPlan({
  plan,
  messageId,
  functionCallItemsByTaskId,
  project,
  children,
}: OrchestratorPlanProps) {
  const tasks = plan.tasks.filter(({ status }) => status !== 'voided');
  // The bubble is still needed without tasks when there are children, since they are shown inside
  // of it.
  if (tasks.length === 0 && !children) return null;
  return (
    <ChatBubble author="assistant">
      {tasks.length > 0 && <Text noMargin>{getHeading(tasks, messageId)}</Text>}
      {tasks.length > 0 && (
        <Tasks>
          {tasks.map((task) => (
            <div key={task.id}>
              <OrchestratorPlanTaskRow
                task={task}
                functionCallItems={functionCallItemsByTaskId.get(task.id) ?? []}
                project={project}
              />
            </div>
          ))}
        </Tasks>
      )}
      {children}
    </ChatBubble>
  );
}
