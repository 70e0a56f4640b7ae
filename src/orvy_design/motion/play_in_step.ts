/** Repeats an animation so that all of its kind stand at the same point, whenever they started. */
export function playInStep(
  element: Element,
  keyframes: readonly Keyframe[],
  durationMs: number,
): Animation {
  const animation = element.animate([...keyframes], { duration: durationMs, iterations: Infinity });
  animation.startTime = 0;
  return animation;
}
