let frame = 0

export function beginFrame(): void {
  frame += 1
}

/** Shares an answer among all who ask about the same thing within one drawn frame. */
export function oncePerFrame<Subject extends object, Answer>(find: (subject: Subject) => Answer) {
  const answers = new WeakMap<Subject, { frame: number; answer: Answer }>()
  return (subject: Subject): Answer => {
    const known = answers.get(subject)
    if (known?.frame === frame) return known.answer
    const answer = find(subject)
    answers.set(subject, { frame, answer })
    return answer
  }
}
