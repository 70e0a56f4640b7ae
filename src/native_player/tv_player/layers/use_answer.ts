import { useEffect, useEffectEvent, useState } from 'react';

/** The answer to a question. The last one stays while the next is on its way, or when that fails. */
export function useAnswer<Question, Answer>(
  question: Question,
  ask: (question: Question) => Promise<Answer>,
): Answer | undefined {
  const [answer, setAnswer] = useState<{ readonly value: Answer }>();
  const askNow = useEffectEvent(ask);
  useEffect(() => {
    let isWanted = true;
    const receive = async (): Promise<void> => {
      const value = await askNow(question);
      if (isWanted) setAnswer({ value });
    };
    receive().catch(() => undefined);
    return () => {
      isWanted = false;
    };
  }, [question]);
  return answer?.value;
}
