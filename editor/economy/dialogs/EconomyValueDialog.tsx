/*
 * Shows the form for adding or changing one value of a game's economy. The fields hold only raw
 * text and a tick; on each render readValueForm turns them into problems to show and a body to
 * save, so nothing parsed is kept in state. A new value gets its key from the typed name, while an
 * existing one keeps its key and has its name field disabled. EconomyDialog receives the body, or
 * null while the key or a field is not acceptable, and its save callback passes a valid body on
 * together with the key.
 */
import type { EconomyValue, ValueBody } from '@editor/platform/economyRecords';
import { isNameKey } from '@editor/platform/platformNames';
import { t } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import { formatTokenUnits } from '../amounts';
import { type EconomyAsset, findAsset } from '../economyTexts';
import { getNameProblem, toNameKey } from '../nameKeys';
import { EconomyDialog } from './EconomyDialog';
import { Check, Choice, TextInput, useForm } from './formFields';
import { readValueForm } from './readForms';

interface EconomyValueDialogProps {
  /** The one to change; null for a new one. */
  value: EconomyValue | null;
  takenKeys: readonly string[];
  assets: readonly EconomyAsset[];
  save(key: string, body: ValueBody): Promise<void>;
  onClose(): void;
}

/**
 * Builds the starting contents of the fields. When findAsset finds nothing, the first asset is
 * preselected; with no assets at all the token is an empty string.
 */
function readFields(value: EconomyValue | null, assets: readonly EconomyAsset[]) {
  const asset = findAsset(assets, value?.token) ?? assets[0];
  // The fallback asset fails this comparison, so the rate then starts empty. Stored units of 5
  // mean 0.05 with two decimals but 0.000000005 with nine, so showing them with another token's
  // decimals would change what players are paid.
  const isKnownAsset = asset !== undefined && asset.address === value?.token;
  return {
    name: value?.currency ?? '',
    claimable: value?.claimable ?? false,
    token: asset?.address ?? '',
    // A rate is only right with the decimals of its own token.
    rate:
      isKnownAsset && value?.unitsPerPoint
        ? formatTokenUnits(value.unitsPerPoint, asset.decimals, asset.decimals)
        : '',
    limit: value?.maxPointsPerVoucher ?? '',
  };
}

export function EconomyValueDialog({ value, takenKeys, assets, save, onClose }: EconomyValueDialogProps) {
  const { fields, change } = useForm(() => readFields(value, assets));
  const { name, claimable } = fields;
  // The stored key wins, so a change cannot rename the value. For a new one the key follows the
  // typing: Gold Coins becomes gold_coins.
  const key = value?.currency ?? toNameKey(name);
  // Stays false for an existing value, which would otherwise be reported as a duplicate if its own
  // key is among the taken ones.
  const nameProblem =
    !value && getNameProblem(name, takenKeys, t('This game already has a value with that name.'));
  // The name in the fields is not read here, which is why the body given to the dialog below also
  // depends on the key and nameProblem.
  const { asset, rateProblem, limitProblem, body } = readValueForm(fields, assets);

  return (
    <EconomyDialog
      name="value"
      title={value ? t('Change a value') : t('Add a value')}
      introduction={t(
        "A value is something players earn and spend in your game: coins, gems, keys. Players' amounts are kept on the platform, not in the game, so they cannot be changed by editing the game.",
      )}
      body={isNameKey(key) && !nameProblem ? body : null}
      save={(valid) => save(key, valid)}
      onClose={onClose}
    >
      <TextInput
        id="economy-value-name"
        label={t('Name')}
        value={name}
        maxLength={32}
        autoFocus={!value}
        disabled={value !== null}
        problem={nameProblem}
        onChange={(text) => change({ name: text })}
      />
      {!value && isNameKey(key) && key !== name && (
        <Text noMargin color="secondary" id="economy-value-saved-name">
          {t('In your events, use this name: {key}', { key })}
        </Text>
      )}
      <Check
        id="economy-value-claimable"
        label={t("Players can withdraw it (turn it into tokens from the game's reward pool)")}
        checked={claimable}
        disabled={assets.length === 0}
        onChange={(isChecked) => change({ claimable: isChecked })}
      />
      {claimable && (
        <>
          <Choice
            id="economy-value-token"
            label={t('Paid in')}
            value={fields.token}
            options={assets.map(({ address, symbol, what }) => ({
              value: address,
              label: `${symbol} (${what === 'coin' ? t('the coin of the network') : t('the token of this game')})`,
            }))}
            onChange={(chosen) => change({ token: chosen, rate: '' })}
          />
          <TextInput
            id="economy-value-rate"
            label={asset ? t('Each one pays ({symbol})', { symbol: asset.symbol }) : t('Each one pays')}
            value={fields.rate}
            maxLength={40}
            problem={rateProblem}
            onChange={(text) => change({ rate: text })}
          />
          <TextInput
            id="economy-value-max"
            label={t('Most in one withdrawal (optional)')}
            value={fields.limit}
            maxLength={30}
            problem={limitProblem}
            onChange={(text) => change({ limit: text })}
          />
          <Text noMargin color="secondary">
            {t(
              "Withdrawals are paid from the game's reward pool, which you fill. Every reward that gives this value must have a limit per player, because a game can be tampered with.",
            )}
          </Text>
        </>
      )}
    </EconomyDialog>
  );
}
