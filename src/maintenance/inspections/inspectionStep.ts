interface Person {
  lastName: string
  firstName: string
}

/** How far an inspection has come with one step of its checklist. */
export interface InspectionStep {
  inspectionStepId: number
  step: { stepId: number; stepName: string; description?: string | null }
  startedOn: Date | null
  startedByPerson: Person | null
  completedOn: Date | null
  completedByPerson: Person | null
}
