import '@fontsource/nunito/latin-700.css'
import { element } from './element'
import { ServicesList } from './ServicesList'
import { askForCode, signIn, SignInFailure } from './signIn'
import './style.css'

const notice = element('p', { role: 'status' })
const problem = element('p', { role: 'alert' })
const again = element('button', { type: 'button', hidden: true }, 'Try again')
// Whoever was refused may have to be somebody else.
again.onclick = () => showServices(() => askForCode('prompt=login'))
const main = element('main', {}, notice, problem, again)
document.body.append(main)

async function showServices(getToken: () => Promise<string>) {
  notice.textContent = 'Signing in…'
  problem.textContent = ''
  again.hidden = true
  try {
    const token = await getToken()
    main.replaceChildren(...ServicesList(token))
  } catch (failure) {
    console.error(failure)
    notice.textContent = ''
    problem.textContent =
      failure instanceof SignInFailure ? failure.message : 'The authorization server can not be reached or has failed.'
    again.hidden = false
    again.focus()
  }
}

// On the way back, a browser may show the page as it was left: waiting for what will never come.
addEventListener('pageshow', ({ persisted }) => (persisted ? location.reload() : void showServices(signIn)))
