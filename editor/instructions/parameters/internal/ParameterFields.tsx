import type { ParameterMetadata } from '@core/library';
import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useEffect, useRef } from 'react';
import type { ParameterFieldHandle, ParameterFieldProps } from '../ParameterFieldProps';
import { ParameterTypeRegistry } from '../ParameterTypeRegistry';

interface ParameterFieldsProps
  extends Omit<ParameterFieldProps, 'value' | 'onChange' | 'parameterMetadata' | 'parameterIndex' | 'ref'> {
  parameters: readonly ParameterMetadata[];
  values: readonly string[];
  onChange: (index: number, value: string) => void;
  hiddenIndex?: number;
  /** The first field that can take the focus gets it on mount, and whenever this changes. Null never takes it. */
  focusToken: number | null;
}

/** One field for each parameter that the user has to fill in. */
export function ParameterFields({
  parameters,
  values,
  onChange,
  hiddenIndex,
  focusToken,
  ...common
}: ParameterFieldsProps) {
  const container = useRef<HTMLDivElement>(null);
  const fields = useRef<(ParameterFieldHandle | null)[]>([]);
  useEffect(() => {
    if (focusToken === null) return;
    for (const field of fields.current) {
      field?.focus({ selectAll: true });
      if (field && container.current?.contains(container.current.ownerDocument.activeElement)) return;
    }
  }, [focusToken]);

  const shown = [...parameters.entries()].filter(
    ([index, parameter]) => !parameter.isCodeOnly() && index !== hiddenIndex,
  );
  if (shown.length === 0)
    return <CenteredEmptyMessage>{t('There is nothing to configure.')}</CenteredEmptyMessage>;
  return (
    <div ref={container} style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
      {shown.map(([index, parameter]) => {
        const Field = ParameterTypeRegistry.getParameterComponent(parameter.getType(), parameter);
        return (
          <Field
            key={index}
            {...common}
            ref={(field) => {
              fields.current[index] = field;
            }}
            parameterMetadata={parameter}
            parameterIndex={index}
            value={values[index] ?? ''}
            onChange={(value) => onChange(index, value)}
          />
        );
      })}
    </div>
  );
}
