import { useEffect, useState } from 'react';

/**
 * What a request answers: null until then, and when it fails, for what a screen can do without. Pass a function that only
 * changes when the request must be sent again, or null for none.
 */
export function useAnswer<Answer>(request: (() => Promise<Answer>) | null): Answer | null {
  const [answer, setAnswer] = useState<Answer | null>(null);
  useEffect(() => {
    setAnswer(null);
    let isCurrent = true;
    request?.().then(
      (received) => isCurrent && setAnswer(received),
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [request]);
  return answer;
}
