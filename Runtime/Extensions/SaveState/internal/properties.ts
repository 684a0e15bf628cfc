import type { PropertyRow } from '@core/tables/propertyTable';

export const saveConfigurationProperties = [
  {
    name: 'defaultProfilePersistence',
    type: 'choice',
    value: 'Persisted',
    label: 'Persistence mode',
    choices: [
      ['Persisted', 'Include in save states (default)'],
      ['DoNotSave', 'Do not save'],
    ],
    acceptsOnlyChoices: true,
  },
  {
    name: 'persistedInProfiles',
    type: 'string',
    value: '',
    label: 'Save profile names',
    description:
      'Comma-separated list of profile names in which the object is saved. When a save state is created with one or more profile names specified, the object will be saved only if it matches one of these profiles.',
    advanced: true,
  },
] as const satisfies PropertyRow[];
