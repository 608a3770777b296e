import { useState } from "react";

/** The results that are to be downloaded, in the order in which they were chosen. */
export function useResultSelection<Result extends { key: string }>(initial: Result[]) {
  const [selected, select] = useState(initial);
  const toggle = (result: Result) =>
    select((last) => {
      const others = last.filter(({ key }) => key !== result.key);
      return others.length < last.length ? others : [...last, result];
    });
  return { selected, toggle };
}
