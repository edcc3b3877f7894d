// Runs commands at the same time, and shows what each has said once it is through: those that failed at the end.
import { exec } from 'node:child_process'

// Into a pipe, most programs write without colours.
const env = { ...process.env, ...(process.stdout.isTTY && { FORCE_COLOR: '1' }) }

const run = (command) =>
  new Promise((done) => {
    exec(command, { env, maxBuffer: Infinity }, (failure, output, complaints) => {
      const outcome = { said: `> ${command}\n${output}${complaints}`, hasFailed: Boolean(failure) }
      if (!failure) console.log(outcome.said)
      done(outcome)
    })
  })

const outcomes = await Promise.all(process.argv.slice(2).map(run))
for (const { said } of outcomes.filter(({ hasFailed }) => hasFailed)) {
  console.error(`${said}\nThis has failed.\n`)
  process.exitCode = 1
}
