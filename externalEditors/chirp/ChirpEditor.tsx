/*
 * Shows the sound in the store and edits it. Presets, Vary, the wave buttons and the sliders each
 * put a whole new sound into the store, and it comes back through `useDocument`. The samples made
 * from it serve the picture, the Play button and the displayed length alike. Buttons that change
 * the sound play it at once, whereas a slider only stores while it moves and plays when it is let
 * go.
 */
import { Dices, Play } from 'lucide-react';
import { useEffect, useMemo } from 'react';
import { type DocumentStore, useDocument } from '../shared/DocumentStore';
import { UndoButtons } from '../shared/UndoButtons';
import { ParameterSlider } from './ParameterSlider';
import { play } from './player';
import { presets, vary } from './presets';
import { parameterNames, parameters, type Sound, waveforms } from './Sound';
import { sampleRate, synthesize } from './synthesize';
import { Waveform } from './Waveform';

/**
 * Also the order of the sections. A parameter whose group isn't listed here would get no slider.
 */
const groups = ['Volume', 'Pitch', 'Tone'] as const;

export function ChirpEditor({ store }: { store: DocumentStore<Sound> }) {
  const sound = useDocument(store);
  // Depends on the identity of the sound, so an edit has to replace the object rather than change
  // it.
  const samples = useMemo(() => synthesize(sound), [sound]);

  const playSound = (changed: Sound): void => {
    store.edit(changed);
    // `samples` still belongs to the previous render here, so the changed sound is synthesized
    // separately.
    play(synthesize(changed));
  };
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent): void => {
      // A focused button already answers the space bar with a click of its own.
      if (event.key !== ' ' || event.target instanceof HTMLButtonElement) return;
      // Otherwise the space bar would scroll the page.
      event.preventDefault();
      // Read from the store at the time of the key press, so the listener needn't be replaced
      // after each edit.
      play(synthesize(store.get()));
    };
    addEventListener('keydown', onKeyDown);
    return () => removeEventListener('keydown', onKeyDown);
  }, [store]);

  return (
    <main>
      <nav aria-label="Presets">
        <h2>Begin with</h2>
        {presets.map(({ name, create }) => (
          <button key={name} type="button" onClick={() => playSound(create())}>
            {name}
          </button>
        ))}
      </nav>

      <div className="sound">
        <Waveform samples={samples} />
        <div className="row">
          <button type="button" className="primary" title="Space" onClick={() => play(samples)}>
            <Play size={16} aria-hidden />
            Play
          </button>
          <button
            type="button"
            title="The same sound, a little different"
            onClick={() => playSound(vary(sound))}
          >
            <Dices size={16} aria-hidden />
            Vary
          </button>
          <UndoButtons store={store} />
          <span className="length">{(samples.length / sampleRate).toFixed(2)} s</span>
        </div>

        <div className="waves" role="group" aria-label="Wave">
          {waveforms.map((waveform) => (
            <button
              key={waveform}
              type="button"
              aria-pressed={waveform === sound.waveform}
              onClick={() => playSound({ ...sound, waveform })}
            >
              {waveform[0]!.toUpperCase() + waveform.slice(1)}
            </button>
          ))}
        </div>

        <div className="groups">
          {groups.map((group) => (
            <section key={group}>
              <h2>{group}</h2>
              {parameterNames
                .filter((name) => parameters[name].group === group)
                .map((name) => (
                  <ParameterSlider
                    key={name}
                    parameter={parameters[name]}
                    value={sound[name]}
                    onChange={(value) => store.edit({ ...sound, [name]: value }, name)}
                    onChosen={() => play(samples)}
                  />
                ))}
            </section>
          ))}
        </div>
      </div>
    </main>
  );
}
