import { type ReactNode, useState } from "react";

interface CallerProps<T> {
  from: T;
  to: T;
  children: (value: T) => ReactNode;
}

/** Draws a widget with one value, and with the other once its button "Change" is pressed. */
export function Caller<T>({ from, to, children }: CallerProps<T>) {
  const [value, setValue] = useState(from);
  return (
    <>
      {children(value)}
      <button type="button" onClick={() => setValue(to)}>
        Change
      </button>
    </>
  );
}
