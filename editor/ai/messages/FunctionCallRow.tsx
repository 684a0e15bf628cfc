/*
 * Shows one function call as a row, and hands calls of sub-agents and scripts to rows of their
 * own. For other calls, the tool found by name describes the call from its arguments and output,
 * and the row adds the status, an error message and the resources added. The outer component is
 * memoized with isSameRow, while the approval state reaches the row through a hook and so is not
 * held back by that comparison.
 */
import type { Project } from '@core/library';
import { findAnyTool } from '@editor/editor-functions/editorFunctions';
import type { EditorFunctionRendering } from '@editor/editor-functions/model/EditorFunction';
import { i18n, type MessageDescriptor, Trans, t } from '@foundation/i18n';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { Link } from '@ui/text/Link';
import { memo, useState } from 'react';
import type { FunctionCallItem } from './chatMessageItems';
import { FunctionCallRowLayout, FunctionCallStatusIcon } from './FunctionCallRowLayout';
import { getFunctionCallStatus, readOutput, useIsWaitingForApproval } from './functionCallStatus';
import { RunScriptFunctionCallRow } from './RunScriptFunctionCallRow';
import { SubAgentFunctionCallRow } from './SubAgentFunctionCallRow';
import { useEditorCallbacks } from './useEditorCallbacks';

/**
 * A prop added here has to be compared in isSameRow too, or a change of it alone will not update
 * the row.
 */
export interface FunctionCallRowProps {
  project: Project | null;
  item: FunctionCallItem;
  isRequestStopped: boolean;
}

/** Compares what the row shows: the item itself is made again with each answer. */
const isSameRow = (before: FunctionCallRowProps, after: FunctionCallRowProps): boolean =>
  before.project === after.project &&
  before.isRequestStopped === after.isRequestStopped &&
  before.item.functionCall === after.item.functionCall &&
  before.item.existingFunctionCallOutput === after.item.existingFunctionCallOutput &&
  before.item.editorFunctionCallResult === after.item.editorFunctionCallResult;

/** One call of the AI: what it does, how it goes, and details on demand. */
export const FunctionCallRow = memo(function FunctionCallRow(props: FunctionCallRowProps) {
  const { name, subAgentAiRequestId } = props.item.functionCall;
  // Checked before the name, so a call with a sub-agent gets that row whatever function it names.
  if (subAgentAiRequestId) return <SubAgentFunctionCallRow {...props} aiRequestId={subAgentAiRequestId} />;
  return name === 'run_script' ? (
    <RunScriptFunctionCallRow {...props} />
  ) : (
    <EditorFunctionCallRow {...props} />
  );
}, isSameRow);

/** Numbered marks are what a tool wants in bold, or as links. */
function ToolText({
  text,
  links = {},
}: {
  text: MessageDescriptor;
  links?: EditorFunctionRendering['links'];
}) {
  // Only opening marks match. For "Add <0>Coin</0> to <2>Level</2>" the marks are 0 and 2, and the
  // components run from 0 to 2. The unused 1 has to be filled, because Trans finds a component by
  // its position.
  const marks = [...(text.id ?? '').matchAll(/<(\d+)>/g)].map(([, number]) => Number(number));
  const components =
    marks.length === 0 ? [] : Array.from({ length: Math.max(...marks) + 1 }, (_, mark) => mark);
  return (
    <Trans
      id={text.id ?? ''}
      values={text.values}
      components={components.map((mark) =>
        links[mark] ? (
          <Link key={mark} href="#" onClick={links[mark]}>
            {null}
          </Link>
        ) : (
          <b key={mark} />
        ),
      )}
    />
  );
}

function EditorFunctionCallRow({ project, item, isRequestStopped }: FunctionCallRowProps) {
  const { name, call_id, arguments: json } = item.functionCall;
  const [isExpanded, setIsExpanded] = useState(false);
  const isWaiting = useIsWaitingForApproval(call_id);
  const editorCallbacks = useEditorCallbacks();
  const tool = findAnyTool(name);
  const output = readOutput(item);
  // A call whose tool is unknown or has no rendering gets no row. The hooks are above this return,
  // as they must run on each render.
  if (!tool?.renderForEditor) return null;

  let rendering: EditorFunctionRendering | null = null;
  // Covers both JSON.parse and the tool's own code. If either throws, rendering stays null and the
  // row says that the operation could not be displayed, instead of the error reaching React.
  try {
    rendering = tool.renderForEditor({
      project,
      args: JSON.parse(json),
      editorCallbacks,
      shouldShowDetails: isExpanded,
      editorFunctionCallResultOutput: output,
    });
  } catch (error) {
    console.warn('Error rendering function call:', error);
  }
  const label = !rendering ? (
    t('The editor was unable to display the operation ({0}) used by the AI.', { 0: name })
  ) : i18n._(rendering.text) ? (
    <ToolText {...rendering} />
  ) : (
    t('Working...')
  );
  const message = SafeExtractor.extractStringProperty(output, 'message');
  const status = getFunctionCallStatus(item, output, { isWaiting, isRequestStopped });
  const reason = status === 'errored' ? message : null;
  // The row can be expanded if the tool announces details, has already returned some, or the call
  // failed with a message. In other states the message appears only in the tooltip.
  const canExpand = !!rendering?.hasDetailsToShow || !!rendering?.details?.length || !!reason;
  // Entries without a name are dropped by the empty array, and if none is left the second row is
  // omitted.
  const resources = (SafeExtractor.extractArrayProperty(output, 'newlyAddedResources') ?? []).flatMap(
    (resource) => SafeExtractor.extractStringProperty(resource, 'resourceName') ?? [],
  );
  return (
    <>
      <FunctionCallRowLayout
        icon={<FunctionCallStatusIcon status={status} />}
        label={label}
        isExpanded={isExpanded}
        onToggleExpanded={canExpand ? () => setIsExpanded(!isExpanded) : null}
        tooltip={message ?? undefined}
      >
        {reason && <div>{reason}</div>}
        {rendering?.details?.map((detail) => (
          <div key={detail.label.id}>
            {i18n._(detail.label)}: {detail.text}
          </div>
        ))}
      </FunctionCallRowLayout>
      {resources.length > 0 && (
        <FunctionCallRowLayout
          icon={<FunctionCallStatusIcon status="finished" />}
          label={t('Resources added: {0}', { 0: resources.join(', ') })}
          isExpanded={false}
          onToggleExpanded={null}
        />
      )}
    </>
  );
}
