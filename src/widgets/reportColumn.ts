export interface ReportColumn<Row> {
  title: string
  /** As it is printed: amounts and dates in words of their own. */
  text: (row: Row) => string | number | null | undefined
  /** Stands at the right, digit below digit. */
  isFigure?: boolean
  /** A class that marks what the text says. */
  look?: (row: Row) => string | undefined
  /** Rows that follow each other and answer the same share one cell, which shows the text of the first. */
  sharedBy?: (row: Row) => unknown
}
