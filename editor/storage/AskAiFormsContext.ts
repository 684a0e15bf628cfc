import { type ComponentType, createContext } from 'react';

export interface AskAiStandAloneFormProps {
  /** Where the form stands. Users can hide it in each place. */
  dismissableIdentifier: 'new-project-setup-dialog' | 'home-page-create-section';
  /** Called once the AI has begun with the game. */
  onCloseDialog?: () => void;
}

/** Starts a game with a sentence to the AI. The frame provides the form: the assistant is in a later layer. */
export interface AskAiForms {
  AskAiStandAloneForm: ComponentType<AskAiStandAloneFormProps>;
  useIsFormShown(dismissableIdentifier: AskAiStandAloneFormProps['dismissableIdentifier']): boolean;
  /** Whether there is an assistant, and the user may ask it: teachers can take it from their students. */
  useCanAskAi(): boolean;
  /** Whether the user's sentence is being sent. */
  useIsStarting(): boolean;
}

export const AskAiFormsContext = createContext<AskAiForms>({
  AskAiStandAloneForm: () => null,
  useIsFormShown: () => false,
  useCanAskAi: () => false,
  useIsStarting: () => false,
});
