/**
 * Instructions that exist once for each simple type of variable. Editors list only the first of a row, and use
 * the one that suits the chosen variable. The rows hold the number, the text and the boolean one.
 */
export const variableInstructions = [
  ['NumberVariable', 'StringVariable', 'BooleanVariable'],
  ['SetNumberVariable', 'SetStringVariable', 'SetBooleanVariable'],
  ['AddNumberToVariable', 'AddStringToVariable', 'AddBooleanToVariable'],
  ['NumberObjectVariable', 'StringObjectVariable', 'BooleanObjectVariable'],
  ['SetNumberObjectVariable', 'SetStringObjectVariable', 'SetBooleanObjectVariable'],
  ['AddNumberToObjectVariable', 'AddStringToObjectVariable', 'AddBooleanToObjectVariable'],
] as const;
