/*
 * Wraps the Material UI slider so that onChange hands back the same kind of value that the caller
 * passed in, a number or an array.
 */
import MuiSlider, { type SliderProps as MuiSliderProps } from '@mui/material/Slider';

interface SliderProps<Value extends number | number[]>
  extends Pick<
    MuiSliderProps,
    'min' | 'max' | 'step' | 'marks' | 'scale' | 'valueLabelDisplay' | 'valueLabelFormat' | 'aria-label'
  > {
  /** Two numbers make a range. */
  value: Value;
  onChange: (value: Value) => void;
}

/**
 * A single number gets no colored track, an array gets one between its thumbs. The cast relies on
 * Material UI reporting an array when its value is one.
 */
export const Slider = <Value extends number | number[]>({
  value,
  onChange,
  ...sliderProps
}: SliderProps<Value>) => (
  <MuiSlider
    color="secondary"
    {...sliderProps}
    track={typeof value === 'number' ? false : 'normal'}
    value={value}
    onChange={(_event, newValue) => onChange(newValue as Value)}
    sx={{ '& .MuiSlider-valueLabel': { color: 'secondary.contrastText', backgroundColor: 'secondary.main' } }}
  />
);
