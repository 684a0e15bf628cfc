import { useState } from 'react';
import { HexAlphaColorPicker } from 'react-colorful';
import { readColor, swatches } from './colors';

export function ColorPanel({ color, onChange }: { color: string; onChange: (color: string) => void }) {
  const [text, setText] = useState<string | null>(null);
  return (
    <section className="colors" aria-label="Colour">
      <HexAlphaColorPicker color={color} onChange={onChange} />
      <input
        aria-label="Colour as text"
        spellCheck={false}
        value={text ?? color}
        onChange={({ target }) => {
          setText(target.value);
          const typed = readColor(target.value);
          if (typed) onChange(typed);
        }}
        onBlur={() => setText(null)}
      />
      <div className="swatches">
        {swatches.map((swatch) => (
          <button
            key={swatch}
            type="button"
            title={swatch}
            aria-label={swatch}
            aria-pressed={swatch === color}
            style={{ background: swatch }}
            onClick={() => onChange(swatch)}
          />
        ))}
      </div>
    </section>
  );
}
