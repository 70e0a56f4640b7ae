/** What the host says when it closes the socket of a page. */
export const socketClosings = {
  hostEnds: 1001,
  badMessage: 1007,
  /** Another page has the host now. */
  takenOver: 4001,
  /** What a returning page had open is gone: it must start afresh. */
  forgotten: 4002,
} as const;
