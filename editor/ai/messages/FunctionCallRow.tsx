import type { Project } from '@core/library';
import type { AiFunctionCall, AiFunctionCallOutput } from '@editor/services/generation';
import { t } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import { getFunctionCallLabel } from '../functionCalls/getFunctionCallLabel';
import { type EditorFunctionCallResult, parseJsonObject } from '../model/aiRequest';

interface FunctionCallRowProps {
  project: Project | null;
  functionCall: AiFunctionCall;
  /** Null until the AI has it. */
  functionCallOutput: AiFunctionCallOutput | null;
  /** What the editor has done so far. */
  result: EditorFunctionCallResult | null;
}

export function FunctionCallRow({ project, functionCall, functionCallOutput, result }: FunctionCallRowProps) {
  const success =
    result?.status === 'finished'
      ? result.success
      : functionCallOutput && parseJsonObject(functionCallOutput.output)?.['success'] !== false;
  const state = success === null ? t('Working') : success ? t('Done') : t('Failed');
  return (
    <Text size="body-small" color="secondary" style={{ padding: '0 8px' }}>
      {getFunctionCallLabel(functionCall, project)} ({state})
    </Text>
  );
}
