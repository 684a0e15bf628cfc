/*
 * Collects why the user disliked an answer: one reason from a list that depends on the mode, and
 * optional free text. Both are kept in local state until the user sends them, which passes them to
 * the caller's callback and then closes the dialog. Delivering the feedback is up to that
 * callback, and closing in another way reports nothing.
 */
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { Text } from '@ui/text/Text';
import { useState } from 'react';

/**
 * The keys are what onSendFeedback receives as the reason, and the messages are only the labels of
 * the radio buttons. A label can be reworded freely, while a renamed key changes the reported
 * value.
 */
const agentReasons: Record<string, MessageDescriptor> = {
  'not-as-good-as-it-could-be': msg("The result wasn't as good as it could have been"),
  'too-little-work': msg("It didn't do enough"),
  'does-not-work': msg("It didn't work at all"),
  'too-much-modified-or-broken': msg('Too many things were changed or broken'),
};
const answerReasons: Record<string, MessageDescriptor> = {
  'not-in-my-language': msg('The answer is not in my language'),
  'non-existing-things': msg("Some things in the answer don't exist in Varnoth"),
  'not-as-good-as-it-could-be': msg('The answer is not as good as it could be'),
  'very-wrong-answer': msg('The answer is entirely wrong'),
  'out-of-scope': msg('The answer is out of scope for Varnoth'),
  'too-short': msg('The answer is too short'),
  'too-long': msg('The answer is too long'),
};

interface AiRequestFeedbackDialogProps {
  mode: string;
  onClose: () => void;
  onSendFeedback: (reason: string, freeFormDetails: string) => void;
}

/** Asks what was wrong with an answer that the user dislikes. */
export function AiRequestFeedbackDialog({ mode, onClose, onSendFeedback }: AiRequestFeedbackDialogProps) {
  const [reason, setReason] = useState('');
  const [details, setDetails] = useState('');
  const isAgent = mode === 'agent';
  // Any mode other than "agent" gets the answer reasons. The spread comes first, so that "other"
  // ends the list in both cases.
  const reasons = { ...(isAgent ? agentReasons : answerReasons), other: msg('Other reason') };
  const send = () => {
    // The disabled button does not cover this case alone, because the dialog also calls send
    // through onApply. Without a reason, the dialog stays open and nothing is reported.
    if (!reason) return;
    onSendFeedback(reason, details);
    onClose();
  };
  return (
    <Dialog
      open
      title={isAgent || mode === 'orchestrator' ? t('What went wrong?') : t('What could be improved?')}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={send}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <DialogPrimaryButton
          key="send"
          primary
          label={t('Send feedback')}
          disabled={!reason}
          onClick={send}
        />,
      ]}
    >
      <Text>
        {isAgent
          ? t('The AI agent is in beta. Help us make it better by telling us what went wrong:')
          : t('Help us improve by telling us what could be improved:')}
      </Text>
      <RadioGroup aria-label={t('Reason')} value={reason} onChange={(_event, value) => setReason(value)}>
        {Object.entries(reasons).map(([value, label]) => (
          <FormControlLabel
            key={value}
            value={value}
            label={i18n._(label)}
            control={<Radio color="secondary" size="small" />}
          />
        ))}
      </RadioGroup>
      <TextField
        fullWidth
        multiline
        rows={5}
        maxLength={10_000}
        floatingLabelText={t('More details (optional)')}
        value={details}
        onChange={(_event, value) => setDetails(value)}
      />
    </Dialog>
  );
}
